export { NewStaffScreen as default } from "@/staff/people/NewStaffScreen";
