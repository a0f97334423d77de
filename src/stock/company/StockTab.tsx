import { useCompanyStockRights } from "../useCompanyStockRights";
import { VehicleStockView } from "../van/VehicleStockView";
import { CompanyStockView } from "./CompanyStockView";

/** The company's stock for those who keep it, his own van for an engineer. */
export function StockTab() {
  const { read } = useCompanyStockRights();
  return read ? <CompanyStockView /> : <VehicleStockView />;
}
