export { NewEquipmentScreen as default } from "@/equipment/NewEquipmentScreen";
