export { ShiftStartScreen as default } from "@/operator/shift/ShiftStartScreen";
