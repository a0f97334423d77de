export { PublishScreen as default } from "@/exchange/publish/PublishScreen";
