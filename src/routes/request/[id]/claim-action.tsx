export { ClaimActionScreen as default } from "@/warranty/steps/ClaimActionScreen";
