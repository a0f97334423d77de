/*
 * Shows two figures, requests under way and requests completed this month. A dash stands in while
 * a query has no data, so an unknown figure isn't read as zero.
 */
import { useQuery } from "@tanstack/react-query";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import type { RequestListItem } from "@/model/requests/requestList";
import { activeRequests, recentlyDone } from "@/requests/queries";
import { Kpi } from "@/ui/Kpi";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { completedThisMonth } from "./homeRules";
import { useWithOwnSteps } from "./useWithOwnSteps";

/**
 * One array for all renders: a new [] each time would look like changed items to code that
 * compares by reference.
 */
const NONE: RequestListItem[] = [];

/** How much is under way, and how much the month has brought. */
export function Figures() {
  const { colors } = useTheme();
  const now = useMinute();
  const { createRequests } = abilitiesOf(useSession().user);
  const active = useQuery(activeRequests(createRequests));
  const underWay = useWithOwnSteps(active.data?.items ?? NONE).filter(
    ({ status }) => status !== "DRAFT" && status !== "ASSIGNED",
  );
  // The select uses now, so the count follows the clock when a month ends while the screen is
  // open.
  const done = useQuery({ ...recentlyDone(), select: ({ items }) => completedThisMonth(items, now) });
  return (
    <SideBySide>
      <Kpi value={active.data ? underWay.length : "—"} label="В работе" accent={colors.blaze} />
      <Kpi value={done.data ?? "—"} label="Выполнено за месяц" accent={colors.safe} />
    </SideBySide>
  );
}
