export { StockPartScreen as default } from "@/stock/part/StockPartScreen";
