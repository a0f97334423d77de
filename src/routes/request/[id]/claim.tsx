export { ClaimScreen as default } from "@/warranty/draft/ClaimScreen";
