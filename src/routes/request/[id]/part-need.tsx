export { PartNeedScreen as default } from "@/requests/partNeeds/PartNeedScreen";
