/*
 * Lets the operator of a running shift say why the machine stands. The three listed reasons are
 * queued as shift operations on the phone, and the screen then leaves. A breakdown marks nothing
 * here: it replaces this screen with the report form, so going back from there does not return to
 * the reasons.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { SHIFT_DOWNTIME_LABELS } from "@/model/operator/downtimes";
import { newUuid } from "@/model/server/ids";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { OptionRow } from "@/ui/OptionRow";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useLeave } from "@/ui/useLeave";
import type { MarkedDowntimeCategory } from "../currentShift";
import { queueShiftOps, useCurrentShift } from "../shiftOutbox";
import { NO_SHIFT, NOT_KEPT } from "./shiftWords";

/**
 * Breakdown is not among them, because it needs a report and not just a mark.
 */
const REASONS: readonly { category: MarkedDowntimeCategory; subtitle: string }[] = [
  { category: "NO_WORK_FRONT", subtitle: "Заказчик не дал работу: ждём самосвалы, разметку, допуск" },
  { category: "WEATHER", subtitle: "Дождь, мороз, ветер — работать нельзя" },
  { category: "MAINTENANCE", subtitle: "Плановое ТО, замена масла, фильтров" },
];

/** Marks that the machine of the running shift stands from now on, and why. */
export function ShiftDowntimeScreen() {
  const { text } = useTheme();
  const userId = useSession().user?.id;
  const shift = useCurrentShift(userId);
  const leave = useLeave();
  // Done once the operations are queued on the phone; a failure therefore speaks of keeping them,
  // not of the network.
  const stop = useChange({
    send: async (category: MarkedDowntimeCategory) => userId && stopShift(userId, category),
    taken: "onPhone",
    refused: NOT_KEPT,
    done: leave,
  });
  if (!shift)
    return (
      <Screen>
        <Text style={text.body}>{NO_SHIFT}</Text>
      </Screen>
    );
  const { equipmentId, machine: title } = shift;
  return (
    <Screen>
      <Lines of={[{ text: title, kind: "heading" }, "Почему стоите? Время — с этой минуты."]} />
      <Group gap="sm">
        {REASONS.map(({ category, subtitle }) => (
          <OptionRow
            key={category}
            title={SHIFT_DOWNTIME_LABELS[category]}
            subtitle={subtitle}
            onPress={() => stop.run(category)}
          />
        ))}
        <OptionRow
          title="Ремонт — сломалась"
          subtitle="Откроется «Сообщить о поломке»: диспетчер парка заведёт заявку, простой попадёт в рапорт"
          onPress={() => router.replace({ pathname: "/operator/report", params: { equipmentId, title } })}
        />
      </Group>
    </Screen>
  );
}

/** A downtime that runs already ends at the same instant. */
function stopShift(userId: string, category: MarkedDowntimeCategory): Promise<void> {
  // Taken once, before queueing, so that the time is that of the tap and both operations share it.
  const now = new Date().toISOString();
  // Works on the shift that the queue hands over, not on the one the screen was drawn with, so a
  // downtime ended in between is not ended twice.
  return queueShiftOps(userId, (shift) => {
    // The shift may have ended since the screen was drawn; then nothing is queued.
    if (!shift) return [];
    const { id: shiftId, downtime } = shift;
    // The old downtime closes before the new one opens. With WEATHER running and MAINTENANCE
    // tapped at 10:15:00, the first gets endedAt 10:15:00 and the second startedAt 10:15:00,
    // leaving neither gap nor overlap.
    return [
      ...(downtime ? [{ kind: "resume", shiftId, endedAt: now } as const] : []),
      { kind: "downtime", shiftId, downtimeId: newUuid(), category, startedAt: now },
    ];
  });
}
