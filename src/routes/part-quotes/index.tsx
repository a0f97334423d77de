export { PartQuotesScreen as default } from "@/parts/list/PartQuotesScreen";
