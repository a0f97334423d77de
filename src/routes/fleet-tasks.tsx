export { FleetTasksScreen as default } from "@/fleet/steps/FleetTasksScreen";
