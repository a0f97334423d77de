/*
 * Shows two figures, both counted on the phone from lists of requests. Each query's select reduces
 * its list to a number for this component alone, while the cached list stays whole for others that
 * read it.
 */
import { useQuery } from "@tanstack/react-query";
import { StyleSheet, Text, View } from "react-native";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import { SideBySide } from "@/ui/SideBySide";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { activeRequests, recentlyDone } from "../queries";
import { completedThisMonth } from "./homeRules";

/** How much is under way, and how much the month has brought. */
export function Figures() {
  const { colors } = useTheme();
  // The time is an input of the second select, so a new value counts the finished requests again
  // even when their list hasn't changed.
  const now = useMinute();
  const { createRequests } = abilitiesOf(useSession().user);
  const inWork = useQuery({
    ...activeRequests(createRequests),
    // A draft and an assigned request don't count as under way: of DRAFT, ASSIGNED and one other
    // status, the tile shows 1.
    select: ({ items }) => items.filter(({ status }) => status !== "DRAFT" && status !== "ASSIGNED").length,
  });
  const done = useQuery({ ...recentlyDone(), select: ({ items }) => completedThisMonth(items, now) });
  // While a list has no data yet, its tile shows 0, just as for an empty list.
  return (
    <SideBySide>
      <Kpi value={inWork.data ?? 0} label="В работе" accent={colors.blaze} />
      <Kpi value={done.data ?? 0} label="Выполнено за месяц" accent={colors.safe} />
    </SideBySide>
  );
}

interface KpiProps {
  value: number;
  label: string;
  accent: string;
}

function Kpi({ value, label, accent }: KpiProps) {
  const { colors, text } = useTheme();
  return (
    <View style={[styles.tile, { backgroundColor: colors.steel, borderColor: colors.iron }]}>
      <View style={[styles.stripe, { backgroundColor: accent }]} />
      <Text style={[text.title, styles.value, { color: accent }]}>{value}</Text>
      <Text style={text.caption}>{label}</Text>
    </View>
  );
}

/**
 * overflow: "hidden" cuts the absolutely placed stripe to the tile's rounded corners.
 */
const styles = StyleSheet.create({
  tile: { flexGrow: 1, padding: spacing.lg, borderWidth: 1, borderRadius: radius.md, overflow: "hidden" },
  stripe: { position: "absolute", left: 0, top: 0, bottom: 0, width: 4 },
  value: { fontSize: 34, lineHeight: 38 },
});
