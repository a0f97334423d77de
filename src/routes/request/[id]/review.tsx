export { ReviewScreen as default } from "@/exchange/reviews/ReviewScreen";
