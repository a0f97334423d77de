export { EquipmentDocumentScreen as default } from "@/equipment/documents/EquipmentDocumentScreen";
