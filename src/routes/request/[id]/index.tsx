export { RequestScreen as default } from "@/requests/card/RequestScreen";
