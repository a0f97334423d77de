/*
 * Describes the reads of handovers, each repeated every 30 seconds: a branch's list, one handover
 * and the user's notifications.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { NotificationItem } from "@/model/notifications/notifications";
import { type AskedBranch, branchQuery } from "../branches";
import type { FleetHandoverDetail, FleetHandoverList } from "./handoverRecords";

const polled = { refetchInterval: 30_000 };

/**
 * The branch is part of the key, so each branch's list is cached apart. The leading "fleet" is
 * what `SendHandover` names to refresh.
 */
export const handovers = (branch: AskedBranch) =>
  read<FleetHandoverList>(["fleet", "handovers", branch], at("fleet", "handovers"), {
    ...polled,
    query: branchQuery(branch),
  });

export const handoverDetail = (id: string) =>
  read<FleetHandoverDetail>(["fleet", "handovers", "detail", id], at("fleet", "handovers", id), polled);

/** The user's notifications, to find those about handovers. */
export const HANDOVER_NOTICES = ["notifications", "fleet-handover"];
export const handoverNotices = () =>
  read<{ items: NotificationItem[] }>(HANDOVER_NOTICES, at("notifications"), polled);
