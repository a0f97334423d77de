export { RequisitesScreen as default } from "@/company/requisites/RequisitesScreen";
