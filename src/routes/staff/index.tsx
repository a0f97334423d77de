export { StaffScreen as default } from "@/staff/people/StaffScreen";
