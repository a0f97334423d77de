export { PartsMarketScreen as default } from "@/parts/market/PartsMarketScreen";
