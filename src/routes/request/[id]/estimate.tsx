export { EstimateScreen as default } from "@/estimates/editor/EstimateScreen";
