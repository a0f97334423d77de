export { FleetCostsScreen as default } from "@/fleet/costs/FleetCostsScreen";
