export { AssignScreen as default } from "@/requests/assign/AssignScreen";
