export { EngineerProfileScreen as default } from "@/staff/profile/EngineerProfileScreen";
