export { ApprovalsScreen as default } from "@/finance/approvals/ApprovalsScreen";
