export { RepairCostRateScreen as default } from "@/finance/costs/RepairCostRateScreen";
