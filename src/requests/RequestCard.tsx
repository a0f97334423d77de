/*
 * Draws one request of a list as a pressable card: number and status on top, then the title, what
 * it waits for, the machine and a set of labelled details. The rules for waits and details come
 * from elsewhere as plain data, and this code only lays them out and colours them. The whole card
 * uses the list's time, so lateness is judged by one clock.
 */
import { Pressable, StyleSheet, Text, View } from "react-native";
import type { RequestListItem } from "@/model/requests/requestList";
import { dots, unbroken } from "@/model/text/texts";
import { isOverdue } from "@/model/time/dates";
import type { Instant } from "@/model/time/timeZones";
import { PrepaymentPill, StatusPill } from "@/ui/StatusPill";
import { makePriorityColor, radius, spacing, themed, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";
import { type CardDetail, cardDetails, cardWaits } from "./requestCardRules";

interface Props {
  item: RequestListItem;
  /** The list's present time. */
  now: Date;
  onPress(): void;
  /** Given where somebody watches whether engineers have opened their assignments. */
  seenNow?: Instant;
}

/** A request in a list. */
export function RequestCard({ item, now, onPress, seenNow }: Props) {
  // Colours come from the theme and are combined with the fixed layout in styles below.
  const { colors, text, tone } = useTheme();
  const painted = makePaint(colors);
  const { number, title, status, equipment, contractorName, onExchange } = item;
  // The late stripe is placed absolutely, so it takes no room and the content doesn't shift when a
  // request becomes overdue. Waiting lines and details use their own text or label as the key, so
  // these must differ within a card.
  return (
    <Pressable
      role="button"
      testID={`request-${item.id}`}
      onPress={onPress}
      style={({ pressed }) => [styles.card, pressed ? painted.pressed : painted.card]}
    >
      {isOverdue(item.plannedAt, status, now) && <View style={[styles.stripe, painted.late]} />}
      <View style={styles.top}>
        <Text style={[text.mono, styles.number]}>
          {number}
          {item.videoCount > 0 && <Text style={tone.blazeText}>{"  ▶ видео"}</Text>}
        </Text>
        {item.awaitingPrepayment && <PrepaymentPill />}
        <StatusPill status={status} onExchange={onExchange} viaContractor={!!contractorName} />
      </View>
      <Text numberOfLines={2} style={text.heading}>
        {title}
      </Text>
      {cardWaits(item, now).map((line) => (
        <Text key={line} style={[text.secondary, tone.warn]}>
          {line}
        </Text>
      ))}
      <Text style={text.secondary}>{unbroken(dots(equipment.model, equipment.inventoryNumber))}</Text>
      <View style={[styles.details, painted.details]}>
        {cardDetails(item, now, seenNow).map((detail) => (
          <Detail key={detail.label} {...detail} />
        ))}
      </View>
    </Pressable>
  );
}

/**
 * One labelled value of the card. The label stays on the left, while the value shrinks, wraps and
 * aligns to the right.
 */
function Detail({ label, value, late, priority }: CardDetail) {
  const { colors, text, tone } = useTheme();
  const painted = makePaint(colors);
  // With large text the limit of two lines is lifted, so that the value isn't cut off.
  const isLarge = useLargeText();
  // A priority's colour wins over lateness, and a value with neither gets the usual one. The
  // priority is used as a key into the painted styles, so its values must have entries there.
  const color = priority ? painted[priority] : late ? tone.crit : tone.chalk;
  return (
    <View style={styles.detail}>
      <Text style={text.caption}>{label}</Text>
      <Text numberOfLines={isLarge ? undefined : 2} style={[text.mono, styles.value, color]}>
        {unbroken(value)}
      </Text>
    </View>
  );
}

/**
 * Sizes and layout that don't depend on the theme. The hidden overflow clips the square stripe to
 * the card's rounded corners.
 */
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
  details: { paddingTop: spacing.sm, gap: spacing.xs, borderTopWidth: 1 },
  detail: { flexDirection: "row", justifyContent: "space-between", gap: spacing.lg },
  value: { flexShrink: 1, textAlign: "right" },
});

/**
 * Styles that depend on the theme's colours. The pressed style replaces the card's instead of
 * adding to it, so it must name the border colour again.
 */
const makePaint = themed((colors) => {
  const { HIGH, CRITICAL } = makePriorityColor(colors);
  return {
    card: { borderColor: colors.iron, backgroundColor: colors.steel },
    pressed: { borderColor: colors.iron, backgroundColor: colors.iron },
    details: { borderTopColor: colors.iron },
    late: { backgroundColor: colors.crit },
    HIGH: { color: HIGH },
    CRITICAL: { color: CRITICAL },
  };
});
