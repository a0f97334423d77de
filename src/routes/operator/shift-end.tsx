export { ShiftEndScreen as default } from "@/operator/shift/ShiftEndScreen";
