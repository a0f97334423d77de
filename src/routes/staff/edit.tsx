export { EditStaffScreen as default } from "@/staff/people/EditStaffScreen";
