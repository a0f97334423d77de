export { SendToContractorScreen as default } from "@/exchange/agreements/SendToContractorScreen";
