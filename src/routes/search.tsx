export { SearchScreen as default } from "@/requests/search/SearchScreen";
