export { ClientCardScreen as default } from "@/company/clients/ClientCardScreen";
