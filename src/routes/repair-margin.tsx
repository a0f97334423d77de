export { RepairMarginScreen as default } from "@/finance/costs/RepairMarginScreen";
