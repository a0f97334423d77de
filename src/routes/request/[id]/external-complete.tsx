export { ExternalCompleteScreen as default } from "@/requests/acceptance/ExternalCompleteScreen";
