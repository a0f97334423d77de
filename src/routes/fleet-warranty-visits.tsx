export { FleetWarrantyVisitsScreen as default } from "@/warranty/visit/FleetWarrantyVisitsScreen";
