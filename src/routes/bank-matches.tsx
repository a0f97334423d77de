export { BankMatchesScreen as default } from "@/finance/bank/BankMatchesScreen";
