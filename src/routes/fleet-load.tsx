export { FleetLoadScreen as default } from "@/fleet/load/FleetLoadScreen";
