export { ShiftDowntimeScreen as default } from "@/operator/shift/ShiftDowntimeScreen";
