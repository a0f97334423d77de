export { StockTab as default } from "@/stock/company/StockTab";
