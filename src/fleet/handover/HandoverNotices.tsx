import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { NotificationItem } from "@/model/notifications/notifications";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { HANDOVER_NOTICES, handoverNotices } from "./handoverQueries";

/** What the user has been told about handovers and not opened yet. */
export function HandoverNotices() {
  const { data } = useQuery(handoverNotices());
  const markRead = useChange({
    send: (id: string) => api(at("notifications", id, "read"), { method: "POST" }),
    taken: "repeatable",
    refresh: [HANDOVER_NOTICES],
    // He reads the handover all the same, and the notice stays.
    refused: () => {},
  });
  const open = ({ id, fleetHandoverId }: NotificationItem) => {
    markRead.run(id);
    router.push(`/fleet-handovers/${fleetHandoverId}`);
  };
  return data?.items
    .filter(({ fleetHandoverId, readAt }) => fleetHandoverId && !readAt)
    .map((notice) => (
      <PrimaryButton key={notice.id} secondary title={notice.title} onPress={() => open(notice)} />
    ));
}
