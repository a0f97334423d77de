export { AgreementBudgetsScreen as default } from "@/exchange/agreements/AgreementBudgetsScreen";
