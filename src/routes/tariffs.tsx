export { TariffsScreen as default } from "@/finance/tariffs/TariffsScreen";
