export { FeedbackScreen as default } from "@/shell/feedback/FeedbackScreen";
