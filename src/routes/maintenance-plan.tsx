export { MaintenancePlanScreen as default } from "@/equipment/plan/MaintenancePlanScreen";
