export { MyWorkScreen as default } from "@/staff/work/MyWorkScreen";
