export { HomeScreen as default } from "@/requests/HomeScreen";
