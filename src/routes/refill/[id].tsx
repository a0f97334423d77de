export { RefillScreen as default } from "@/stock/van/RefillScreen";
