export { MyLoadScreen as default } from "@/staff/load/MyLoadScreen";
