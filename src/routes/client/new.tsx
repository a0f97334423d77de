export { NewClientScreen as default } from "@/company/NewClientScreen";
