import { useLocalSearchParams } from "expo-router";
import { useCompanyStockRights } from "../useCompanyStockRights";
import { VehicleStockView } from "../van/VehicleStockView";
import { CompanyStockView } from "./CompanyStockView";

/** The company's stock for those who keep it, his own van for an engineer. */
export function StockTab() {
  const { supplierTasks } = useLocalSearchParams<{ supplierTasks?: string }>();
  const { read } = useCompanyStockRights();
  return read ? <CompanyStockView supplierTasks={supplierTasks} /> : <VehicleStockView />;
}
