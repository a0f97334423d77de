export { EquipmentScreen as default } from "@/equipment/card/EquipmentScreen";
