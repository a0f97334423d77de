export { IncomingClaimScreen as default } from "@/warranty/incoming/IncomingClaimScreen";
