export { TermsScreen as default } from "@/exchange/terms/TermsScreen";
