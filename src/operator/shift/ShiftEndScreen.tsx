/*
 * Shows the form that ends the user's running shift, or a notice when none runs. What the form
 * submits goes through useChange to endShift, which turns it into one end mark in the phone's
 * queue; sending comes later, so no network is needed. The shift is read from the same queue and
 * turns null once the mark is kept, so the screen holds on to the last one it saw.
 */
import { useState } from "react";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { tell } from "@/device/dialogs";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useLeave } from "@/ui/useLeave";
import { keepPhoto, queueShiftOps, useCurrentShift } from "../shiftOutbox";
import { ShiftEndForm } from "./ShiftEndForm";
import type { ShiftEnd } from "./shiftEndRules";
import { NO_SHIFT } from "./shiftWords";

const SIGNED = "Рапорт подписан заказчиком и уйдёт диспетчеру парка";
const UNSIGNED = "Рапорт уйдёт с пометкой «не подписан заказчиком»";

/** Ends the running shift, also without a network. */
export function ShiftEndScreen() {
  const { text } = useTheme();
  const userId = useSession().user?.id;
  const running = useCurrentShift(userId);
  const leave = useLeave();
  const end = useChange({
    ask: ({ signature }) =>
      !signature && {
        title: "Закончить без подписи?",
        text: "Рапорт уйдёт с пометкой «не подписан заказчиком» — заказчик может оспорить часы",
        yes: "Закончить",
      },
    send: async (shift: ShiftEnd & { photo?: PickedPhoto }) => userId && endShift(userId, shift),
    taken: "onPhone",
    refused: ["Смена не закончена", "Повторите"],
    // The temporary photo goes only now, because endShift still copies from it through keepPhoto.
    done: async (_, { signature, photo }) => {
      void removeTemporary(photo?.uri);
      await tell("Смена закончена", signature ? SIGNED : UNSIGNED);
      leave();
    },
  });
  // Once it has ended, the form stays until its user has read so.
  const [last, setLast] = useState(running);
  // State set while rendering: the comparison with last is what keeps this from looping.
  if (running && running !== last) setLast(running);
  // A shift that vanishes while nothing is being ended here is not held, and the notice shows
  // instead.
  const shift = running ?? (end.busy || end.ok ? last : null);
  return shift ? (
    <ShiftEndForm key={shift.id} shift={shift} change={{ ...end, busy: end.busy || end.ok }} />
  ) : (
    <Screen>
      <Text style={text.body}>{NO_SHIFT}</Text>
    </Screen>
  );
}

function endShift(
  userId: string,
  { photo, signature, ...end }: ShiftEnd & { photo?: PickedPhoto },
): Promise<void> {
  // Taken before the queue's turn comes, so a wait behind earlier marks does not lengthen the
  // shift. The signature gets the same moment.
  const endedAt = new Date().toISOString();
  return queueShiftOps(userId, async (shift) => {
    // With an empty list queueShiftOps keeps nothing and sends nothing.
    if (!shift) return [];
    return [
      {
        ...end,
        kind: "end",
        shiftId: shift.id,
        equipmentId: shift.equipmentId,
        endedAt,
        signature: signature && { ...signature, signedAt: endedAt },
        photo: await keepPhoto(photo, `${shift.id}-end`),
      },
    ];
  });
}
