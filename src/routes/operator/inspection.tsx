export { InspectionScreen as default } from "@/operator/inspection/InspectionScreen";
