export { ExchangeScreen as default } from "@/exchange/feed/ExchangeScreen";
