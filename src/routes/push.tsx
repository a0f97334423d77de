export { PushOpen as default } from "@/shell/notifications/PushOpen";
