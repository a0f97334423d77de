import { useQuery } from "@tanstack/react-query";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import { activeRequests, recentlyDone } from "@/requests/queries";
import { Kpi } from "@/ui/Kpi";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { completedThisMonth } from "./homeRules";

/** How much is under way, and how much the month has brought. */
export function Figures() {
  const { colors } = useTheme();
  const now = useMinute();
  const { createRequests } = abilitiesOf(useSession().user);
  const inWork = useQuery({
    ...activeRequests(createRequests),
    select: ({ items }) => items.filter(({ status }) => status !== "DRAFT" && status !== "ASSIGNED").length,
  });
  const done = useQuery({ ...recentlyDone(), select: ({ items }) => completedThisMonth(items, now) });
  return (
    <SideBySide>
      <Kpi value={inWork.data ?? 0} label="В работе" accent={colors.blaze} />
      <Kpi value={done.data ?? 0} label="Выполнено за месяц" accent={colors.safe} />
    </SideBySide>
  );
}
