export { ShiftsScreen as default } from "@/operator/office/ShiftsScreen";
