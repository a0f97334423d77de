/*
 * Shows a foldable summary of the parts that engineers wait for and of the part orders under way.
 * The head with the totals is there as long as either total is above zero, and a tap on it adds a
 * section for each kind that has records. The wording of the rows comes from todayRules, and More
 * closes a section with the number of records that are not among its rows.
 */
import { router } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text } from "react-native";
import type { PartsToday } from "@/model/parts/partsToday";
import { requestPath } from "@/model/requests/requestLinks";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";
import { needTitle, needWait, orderLines } from "./todayRules";

/** Parts that engineers wait for, and those on their way. */
export function PartsBlock({ parts, openedAt }: { parts: PartsToday; openedAt: Date }) {
  // Both lists measure waiting times up to `openedAt` and not up to the moment of rendering, so
  // folding and unfolding the block does not change them.
  const { text, tone } = useTheme();
  const isLarge = useLargeText();
  // Folded at first. The state lives in this component, so a newly mounted block starts folded
  // again.
  const [isOpen, setOpen] = useState(false);
  // The totals and the lists come separately, and a list may hold fewer records than its total
  // says. That is why the counts and the checks for emptiness go by the totals, not by the length
  // of the lists.
  const { needsTotal, needs, ordersTotal, orders, overdue } = parts;
  if (needsTotal === 0 && ordersTotal === 0) return null;
  return (
    <Group gap="sm">
      <Tap aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.head}>
        <Text style={[text.label, overdue > 0 && tone.crit]}>Запчасти {isOpen ? "▴" : "▾"}</Text>
        {needsTotal > 0 && <Text style={text.body}>Инженеры ждут решения: {needsTotal}</Text>}
        {ordersTotal > 0 && (
          <Text style={text.body}>
            Заказы в пути: {ordersTotal}
            {overdue > 0 && <Text style={tone.crit}>, просрочено {overdue}</Text>}
          </Text>
        )}
      </Tap>
      {isOpen && needsTotal > 0 && (
        <Section>
          <Entries of={needs}>
            {(need) => (
              <Tap
                onPress={() => router.push(requestPath(need.request.id, { approval: "PART_NEED" }))}
                style={styles.record}
              >
                <Text style={text.body}>{needTitle(need)}</Text>
                <Text numberOfLines={isLarge ? 4 : 2} style={text.secondary}>
                  {need.lines}
                </Text>
                <Text style={text.caption}>{needWait(need, openedAt)}</Text>
              </Tap>
            )}
          </Entries>
          <More than={needs.length} total={needsTotal} />
        </Section>
      )}
      {isOpen && ordersTotal > 0 && (
        <Section>
          <Entries of={orders}>
            {(order) => (
              <Tap onPress={() => router.push(`/part-quotes/${order.quote.id}`)} style={styles.record}>
                <Lines of={orderLines(order, openedAt)} />
              </Tap>
            )}
          </Entries>
          <More than={orders.length} total={ordersTotal} />
        </Section>
      )}
    </Group>
  );
}

/**
 * `than` is the number of rows already on the screen. With 12 records and 5 rows it reads "и ещё 7
 * — в вебе". When nothing is left over the comparison gives false, which React renders as nothing.
 */
function More({ than: shown, total }: { than: number; total: number }) {
  const { text } = useTheme();
  return total > shown && <Text style={text.caption}>{`и ещё ${total - shown} — в вебе`}</Text>;
}

/**
 * A minimum height, not a fixed one: a single line still gives a full tap target, and several
 * lines or large text can make it taller.
 */
const styles = StyleSheet.create({
  head: { minHeight: TAP_SIZE, justifyContent: "center", gap: spacing.xs },
  record: { minHeight: TAP_SIZE, justifyContent: "center", gap: spacing.xs },
});
