export { MyFeedbackScreen as default } from "@/shell/feedback/MyFeedbackScreen";
