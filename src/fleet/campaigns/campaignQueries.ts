import { at } from "@/core/at";
import { read } from "@/core/read";
import type { ServiceCampaign } from "@/model/fleet/campaigns";
import type { RequestListPage } from "@/model/requests/requestList";
import { LIMITS } from "@/model/server/limits";

export const serviceCampaigns = () => read<ServiceCampaign[]>(["service-campaigns"], at("service-campaigns"));

/** The requests of a machine, among which a campaign's repair may be. */
export const campaignRepairs = (equipmentId: string) =>
  read<RequestListPage>(["campaign-repairs", equipmentId], at("requests"), {
    query: { equipmentId, pageSize: LIMITS.MAX_PAGE_SIZE },
  });
