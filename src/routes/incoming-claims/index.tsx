export { IncomingClaimsScreen as default } from "@/warranty/incoming/IncomingClaimsScreen";
