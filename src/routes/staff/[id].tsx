export { StaffCardScreen as default } from "@/staff/people/StaffCardScreen";
