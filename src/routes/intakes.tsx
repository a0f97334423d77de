export { IntakesScreen as default } from "@/requests/intakes/IntakesScreen";
