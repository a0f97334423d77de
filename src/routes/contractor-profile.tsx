export { ContractorProfileScreen as default } from "@/company/contractor/ContractorProfileScreen";
