export { ClientsScreen as default } from "@/company/clients/ClientsScreen";
