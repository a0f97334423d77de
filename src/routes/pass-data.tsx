export { PassDataScreen as default } from "@/company/pass/PassDataScreen";
