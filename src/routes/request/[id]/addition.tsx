export { AdditionScreen as default } from "@/requests/additions/AdditionScreen";
