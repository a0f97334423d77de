export { MyHoursScreen as default } from "@/operator/hours/MyHoursScreen";
