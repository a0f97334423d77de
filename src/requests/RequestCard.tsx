import { Pressable, StyleSheet, Text, View } from "react-native";
import type { RequestListItem } from "@/model/requests/requestList";
import { dots } from "@/model/text/texts";
import { isOverdue } from "@/model/time/dates";
import type { Instant } from "@/model/time/timeZones";
import { PrepaymentPill, StatusPill } from "@/ui/StatusPill";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { type CardDetail, cardDetails, cardWaits } from "./requestCardRules";

interface Props {
  item: RequestListItem;
  onPress(): void;
  /** Given where somebody watches whether engineers have opened their assignments. */
  seenNow?: Instant;
}

/** A request in a list. */
export function RequestCard({ item, onPress, seenNow }: Props) {
  const { colors, text } = useTheme();
  const now = useMinute();
  const { number, title, status, equipment, contractorName, onExchange } = item;
  return (
    <Pressable
      role="button"
      testID={`request-${item.id}`}
      onPress={onPress}
      style={({ pressed }) => [
        styles.card,
        { borderColor: colors.iron, backgroundColor: pressed ? colors.iron : colors.steel },
      ]}
    >
      {isOverdue(item.plannedAt, status, now) && (
        <View style={[styles.stripe, { backgroundColor: colors.crit }]} />
      )}
      <View style={styles.top}>
        <Text style={[text.mono, styles.number]}>
          {number}
          {item.videoCount > 0 && <Text style={{ color: colors.blazeText }}>{"  ▶ видео"}</Text>}
        </Text>
        {item.awaitingPrepayment && <PrepaymentPill />}
        <StatusPill status={status} onExchange={onExchange} viaContractor={!!contractorName} />
      </View>
      <Text numberOfLines={2} style={text.heading}>
        {title}
      </Text>
      {cardWaits(item, now).map((line) => (
        <Text key={line} style={[text.secondary, { color: colors.warn }]}>
          {line}
        </Text>
      ))}
      <Text style={text.secondary}>{dots(equipment.model, equipment.inventoryNumber)}</Text>
      <View style={[styles.details, { borderTopColor: colors.iron }]}>
        {cardDetails(item, now, seenNow).map((detail) => (
          <Detail key={detail.label} {...detail} />
        ))}
      </View>
    </Pressable>
  );
}

function Detail({ label, value, late, priority }: CardDetail) {
  const { colors, text, priorityColor } = useTheme();
  const color = priority ? priorityColor[priority] : late ? colors.crit : colors.chalk;
  return (
    <View style={styles.detail}>
      <Text style={text.caption}>{label}</Text>
      <Text numberOfLines={2} style={[text.mono, styles.value, { color }]}>
        {value}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: spacing.xs,
    padding: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
    overflow: "hidden",
  },
  stripe: { position: "absolute", left: 0, top: 0, bottom: 0, width: 4 },
  top: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: spacing.sm },
  number: { flexGrow: 1 },
  details: { marginTop: spacing.xs, paddingTop: spacing.sm, gap: spacing.xs, borderTopWidth: 1 },
  detail: { flexDirection: "row", justifyContent: "space-between", gap: spacing.lg },
  value: { flexShrink: 1, textAlign: "right" },
});
