export { MarketQuoteScreen as default } from "@/parts/market/MarketQuoteScreen";
