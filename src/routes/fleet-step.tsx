export { FleetFollowUpScreen as default } from "@/fleet/steps/FleetFollowUpScreen";
