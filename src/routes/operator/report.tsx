export { OperatorReportScreen as default } from "@/operator/report/OperatorReportScreen";
