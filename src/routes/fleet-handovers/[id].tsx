export { HandoverScreen as default } from "@/fleet/handover/HandoverScreen";
