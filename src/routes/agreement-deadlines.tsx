export { AgreementDeadlinesScreen as default } from "@/exchange/agreements/AgreementDeadlinesScreen";
