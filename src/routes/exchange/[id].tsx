export { ExchangeListingScreen as default } from "@/exchange/listing/ExchangeListingScreen";
