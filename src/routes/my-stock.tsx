export { VehicleStockView as default } from "@/stock/van/VehicleStockView";
