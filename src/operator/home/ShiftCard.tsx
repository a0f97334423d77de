/*
 * Shows the shift that is running, with its length so far, and the buttons to pause, resume and
 * end it. Resuming happens on the card: the marks are put in the shift outbox. A pause and the end
 * each open a screen of their own. Whether the shift has a downtime decides which of the buttons
 * is the main one.
 */
import { router } from "expo-router";
import { View } from "react-native";
import { SHIFT_DOWNTIME_LABELS } from "@/model/operator/downtimes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatTime } from "@/model/time/dates";
import { ChangeButton } from "@/ui/ChangeButton";
import { useSeen } from "@/ui/inSight";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useMinute } from "@/ui/useMinute";
import type { CurrentShift } from "../currentShift";
import { NOT_KEPT } from "../shift/shiftWords";
import { resumeMarks } from "../shiftMarks";
import { queueShiftOps } from "../shiftOutbox";
import { durationText, minutesBetween } from "../shiftTexts";

/** The shift that runs on the phone. */
export function ShiftCard({ shift }: { shift: CurrentShift }) {
  // The downtime here belongs to the shift. While it is set, the card offers to resume in place of
  // a new pause.
  const { userId, machine, siteName, startedAt, hoursStart, downtime } = shift;
  // Counted again as the minute changes, so the length keeps up while the card is open.
  const minutes = minutesBetween(startedAt, useMinute());
  // Whoever has just started it comes back to its machine, which may stand far below.
  const place = useSeen(minutes < 1 ? shift.id : undefined);
  return (
    <View ref={place}>
      <Section title="Смена идёт" awaits>
        <Lines
          of={[
            { text: machine, kind: "heading" },
            dots(
              `С ${formatTime(startedAt)}`,
              durationText(minutes),
              siteName,
              `на начало ${formatNumber(hoursStart)} мото·ч`,
            ),
            downtime && {
              text: `Простой: ${SHIFT_DOWNTIME_LABELS[downtime.category].toLowerCase()} с ${formatTime(downtime.startedAt)}`,
              tone: "warn",
            },
          ]}
        />
        {downtime ? (
          <ChangeButton
            title="Работа продолжается"
            send={() => {
              // Taken at the press, outside the callback, so the mark keeps this time whenever the
              // callback runs. The callback works on the shift that the queue hands it and not on
              // the one drawn here, which may be older.
              const now = new Date();
              return queueShiftOps(userId, (running) => resumeMarks(running, now));
            }}
            taken="onPhone"
            refused={NOT_KEPT}
          />
        ) : (
          <PrimaryButton secondary title="Простой" onPress={() => router.push("/operator/shift-downtime")} />
        )}
        <PrimaryButton
          // While the machine stands, work goes on first.
          secondary={!!downtime}
          title="Закончить смену"
          onPress={() => router.push("/operator/shift-end")}
        />
      </Section>
    </View>
  );
}
