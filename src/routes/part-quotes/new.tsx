export { NewPartQuoteScreen as default } from "@/parts/new/NewPartQuoteScreen";
