/*
 * Offers two chips that shift a request's planned time, by two hours or to nine the next morning.
 * Both run one change, which patches plannedAt against a known version, then tells the user the
 * outcome in a dialog.
 */
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import { holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { formatDateTimeInput, parseDateTimeInput } from "@/model/time/dateInput";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useFormVersion } from "@/ui/useFormVersion";
import { ActionChip } from "../photos/ActionChip";
import { requestDetail } from "../queries";
import { plusTwoHours, rescheduled, tomorrowNine } from "./rescheduleRules";

/** Moves the planned time of a request by one tap. */
export function QuickReschedule({ r: request }: { r: RequestDetail }) {
  const { id, plannedAt: planned } = request;
  const { text } = useTheme();
  const detail = requestDetail(id);
  // The request's updatedAt serves as the version and is passed on as ifMatch, tying the patch to
  // the state it was based on.
  const withVersion = useFormVersion(
    detail,
    (read) => ({ version: read.updatedAt, sent: read.plannedAt }),
    false,
  );
  // Goes through the input text format and back; a text that can't be parsed gives undefined
  // instead of null, to fit `send`.
  const nextMorning = () => parseDateTimeInput(tomorrowNine(formatDateTimeInput(new Date()))) ?? undefined;
  const move = useChange({
    send: (plannedAt: string | undefined) =>
      withVersion((ifMatch) =>
        api<RequestDetail>(at("requests", id), { method: "PATCH", body: { plannedAt }, ifMatch }),
      ),
    // Times are compared as instants, so "09:00Z" and "09:00:00.000Z" on one day match. A missing
    // time parses to NaN, which equals nothing, not even another NaN, so it never passes as moved.
    taken: (plannedAt) =>
      holds(detail, (read) => Date.parse(read.plannedAt ?? "") === Date.parse(plannedAt ?? "")),
    refresh: [["requests"], ["fleet"]],
    // An ApiError brings its own message; anything else is put down to the connection.
    refused: (failure) => {
      const reason = failure instanceof ApiError ? failure.message : "Проверьте связь и повторите";
      void tell("Срок не перенесён", reason);
    },
    // The new time is taken from the answer, not from what was sent.
    done: ({ plannedAt }) => void tell("Срок перенесён", rescheduled(plannedAt, request)),
  });
  // The current time is read on tap, not on render, so a card left open does not work from an old
  // one.
  return (
    <View style={styles.row}>
      <Text style={text.secondary}>Перенести:</Text>
      <ActionChip
        snug
        label="+2 часа"
        disabled={move.busy}
        onPress={() => move.run(plusTwoHours(planned, new Date()).toISOString())}
      />
      <ActionChip snug label="Завтра 09:00" disabled={move.busy} onPress={() => move.run(nextMorning())} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    gap: spacing.sm,
  },
});
