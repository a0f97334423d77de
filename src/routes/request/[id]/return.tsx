export { ReturnScreen as default } from "@/requests/acceptance/ReturnScreen";
