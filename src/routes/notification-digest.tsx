export { ShiftDigestScreen as default } from "@/shell/notifications/ShiftDigestScreen";
