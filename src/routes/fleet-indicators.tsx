export { FleetIndicatorsScreen as default } from "@/fleet/indicators/FleetIndicatorsScreen";
