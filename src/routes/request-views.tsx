export { RequestViewsScreen as default } from "@/requests/views/RequestViewsScreen";
