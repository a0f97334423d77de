export { DeclineScreen as default } from "@/requests/steps/DeclineScreen";
