export { ServiceCampaigns as default } from "@/fleet/campaigns/ServiceCampaigns";
