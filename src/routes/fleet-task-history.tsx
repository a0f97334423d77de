export { FleetTaskHistoryScreen as default } from "@/fleet/steps/FleetTaskHistoryScreen";
