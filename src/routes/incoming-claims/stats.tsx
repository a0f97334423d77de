export { DefectStatsScreen as default } from "@/warranty/incoming/stats/DefectStatsScreen";
