export { CloseScreen as default } from "@/requests/close/CloseScreen";
