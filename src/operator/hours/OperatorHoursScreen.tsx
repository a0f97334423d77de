/*
 * Takes a new reading of a machine's engine-hour counter and sends it to the server. The machine
 * and its known reading come from the route. A typed reading is checked against the known one, and
 * a smaller one gets a warning and yields no body to send. After a success the message is shown,
 * then the screen is left.
 */
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { OFFLINE_MESSAGE } from "@/core/errors";
import { holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { formatNumber } from "@/model/text/numbers";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Lines } from "@/ui/Lines";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { operatorMachines } from "../queries";
import { belowCardText, readEngineHours, readingError } from "../shiftReadings";
import { useMachineParams } from "../useMachineParams";

/** The reading of a machine's engine-hour counter. It can only grow here. */
export function OperatorHoursScreen() {
  const { text } = useTheme();
  const { equipmentId = "", title, current = "0" } = useMachineParams();
  // A link can say anything.
  const known = readEngineHours(current);
  // Without a readable known value the floor is 0, so the check against the card has nothing to
  // hold back. The texts use known itself and don't show this 0 as a reading.
  const least = known ?? 0;
  const leave = useLeave();
  const form = useForm({ engineHours: "" });
  const save = useChange({
    send: (engineHours: number, { key }) =>
      api(at("operator", "machines", equipmentId, "hours"), {
        method: "POST",
        body: { engineHours },
        idempotencyKey: key,
      }),
    taken: (engineHours) =>
      holds(operatorMachines(), (machines) =>
        machines.some((machine) => machine.id === equipmentId && machine.engineHours === engineHours),
      ),
    refresh: [["operator"], ["equipment"]],
    fields: ["engineHours"],
    refused: ["Не сохранено", "Проверьте связь и повторите"],
    unanswered: ["Не сохранено", OFFLINE_MESSAGE],
    // Waits for the message before leaving. The form counts as busy after a success too, so the
    // reading can't be sent again meanwhile.
    done: async (_, engineHours) => {
      await tell("Сохранено", `${formatNumber(engineHours)} мото·ч`);
      leave();
    },
  });
  // With 1200 on the card, 1199 is less and 1200 is not: an unchanged counter may be entered. Used
  // for both the body and the warning, so the two agree.
  const isLess = (typed: string) => {
    const reading = readEngineHours(typed);
    // Text that can't be read is not called less; readingError deals with it, and the body is null
    // for it anyway.
    return reading !== null && reading < least;
  };
  return (
    <FormScreen
      of={form}
      body={({ engineHours }) => (isLess(engineHours) ? null : readEngineHours(engineHours))}
      change={{ ...save, busy: save.busy || save.ok }}
      save="Сохранить"
    >
      <Lines
        of={[
          { text: title, kind: "heading" },
          known !== null && `Сейчас в карточке: ${formatNumber(known)} мото·ч`,
        ]}
      />
      <FormField
        of={form}
        name="engineHours"
        label="Показание счётчика, мото·ч"
        keyboardType="number-pad"
        placeholder={known === null ? undefined : `сейчас — ${known}`}
        error={(typed) => readingError(typed.engineHours)}
        warning={({ engineHours }) => (isLess(engineHours) ? belowCardText(least) : undefined)}
      />
      <Text style={text.caption}>
        Ошиблись в большую сторону — сообщите диспетчеру парка: исправить вниз может он.
      </Text>
    </FormScreen>
  );
}
