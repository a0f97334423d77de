export { NewRequestScreen as default } from "@/requests/new/NewRequestScreen";
