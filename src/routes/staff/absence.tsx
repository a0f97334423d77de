export { AbsenceScreen as default } from "@/staff/absences/AbsenceScreen";
