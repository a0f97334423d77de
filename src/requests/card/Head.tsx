/*
 * Draws the top of the card: number, status pills, prepayment note, title and deadline. Each piece
 * is a separate component fed from the same view, so the card can arrange them freely.
 */
import { StyleSheet, Text, View } from "react-native";
import { evenLines } from "@/device/evenLines";
import { unbroken } from "@/model/text/texts";
import { PrepaymentPill, StatusPill } from "@/ui/StatusPill";
import { spacing, useTheme } from "@/ui/theme";
import type { CardView } from "./cardView";

export function RequestNumber({ request }: CardView) {
  const { text } = useTheme();
  return <Text style={text.mono}>{request.number}</Text>;
}

/**
 * A request counts as going through a contractor as soon as the contractor field is filled; only
 * that fact reaches the pill.
 */
export function Pills({ request: { status, onExchange, contractor, awaitingPrepayment } }: CardView) {
  return (
    <View style={styles.pills}>
      <StatusPill status={status} onExchange={onExchange} viaContractor={!!contractor} />
      {awaitingPrepayment && <PrepaymentPill />}
    </View>
  );
}

/**
 * Does not look at awaitingPrepayment itself, so it must be rendered only while that holds. With a
 * source, the text tells the reader to wait before accepting; without one, it points him to the
 * bill.
 */
export function PrepaymentNote({ request: { source } }: CardView) {
  const { colors, text } = useTheme();
  return (
    <Text style={[text.secondary, { color: colors.warn }]}>
      {source
        ? "Заказчик ещё не внёс предоплату — принять и выехать можно после её поступления"
        : "Исполнитель приступит после поступления предоплаты — счёт в блоке «Оплата через КАЛВОР»"}
    </Text>
  );
}

export function Title({ request }: CardView) {
  const { text } = useTheme();
  return (
    <Text role="heading" {...evenLines(text.title)}>
      {request.title}
    </Text>
  );
}

/**
 * Overdue changes only the colour; the text comes ready from the view.
 */
export function Deadline({ deadline }: CardView) {
  const { colors, text } = useTheme();
  if (!deadline) return null;
  return (
    <Text style={[text.secondary, deadline.overdue && { color: colors.crit }]}>
      {unbroken(deadline.text)}
    </Text>
  );
}

const styles = StyleSheet.create({
  pills: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
});
