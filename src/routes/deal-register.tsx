export { DealRegisterScreen as default } from "@/finance/register/DealRegisterScreen";
