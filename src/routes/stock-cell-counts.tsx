export { StockCellCountsScreen as default } from "@/stock/counts/StockCellCountsScreen";
