export { PastRepairScreen as default } from "@/equipment/past/PastRepairScreen";
