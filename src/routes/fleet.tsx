export { FleetScreen as default } from "@/fleet/home/FleetScreen";
