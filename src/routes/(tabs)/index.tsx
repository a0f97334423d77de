export { HomeScreen as default } from "@/requests/home/HomeScreen";
