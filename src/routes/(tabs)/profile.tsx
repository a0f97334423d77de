export { ProfileScreen as default } from "@/company/ProfileScreen";
