export { ShiftScreen as default } from "@/operator/office/ShiftScreen";
