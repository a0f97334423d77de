export { AcceptanceScreen as default } from "@/requests/acceptance/AcceptanceScreen";
