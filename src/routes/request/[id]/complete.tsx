export { CompleteScreen as default } from "@/requests/complete/CompleteScreen";
