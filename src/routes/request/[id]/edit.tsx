export { EditRequestScreen as default } from "@/requests/edit/EditRequestScreen";
