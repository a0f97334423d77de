export { PlatformRepairsScreen as default } from "@/finance/platform/PlatformRepairsScreen";
