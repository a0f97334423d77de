export { ClaimsScreen as default } from "@/warranty/list/ClaimsScreen";
