export { EquipmentListScreen as default } from "@/equipment/list/EquipmentListScreen";
