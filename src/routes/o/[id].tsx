export { OpenFromOrder as default } from "@/shell/OpenFromOrder";
