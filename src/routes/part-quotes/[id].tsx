export { PartQuoteScreen as default } from "@/parts/card/PartQuoteScreen";
