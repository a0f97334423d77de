export { OperatorHoursScreen as default } from "@/operator/hours/OperatorHoursScreen";
