export { AdditionSignScreen as default } from "@/requests/additions/AdditionSignScreen";
