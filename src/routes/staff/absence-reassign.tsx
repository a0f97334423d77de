export { ReassignScreen as default } from "@/staff/absences/ReassignScreen";
