export { MyServices as default } from "@/exchange/priority/MyServices";
