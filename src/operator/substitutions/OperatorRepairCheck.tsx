/*
 * Shows the check that follows a repair of the operator's machine and takes its result. The tapped
 * answers lie in local state; checkOutcome turns them into the list to send and into the
 * permissions that enable the two buttons. A confirmation goes straight to the server, while a
 * repeated fault leads to the report screen, which gets the answers with the route. A repeat
 * report still in the outbox, or a check that is not available yet, takes the place of the
 * questions.
 */
import { router } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { becomes } from "@/core/taken";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { useWaiting } from "@/sync/useOutbox";
import { Choice } from "@/ui/Choice";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import type { OperatorMachine, PendingRepairCheck } from "../operatorRecords";
import { operatorMachines } from "../queries";
import { reportOutbox } from "../reportOutbox";
import { type CheckAnswers, checkOutcome, scheduledText } from "./repairCheckRules";

const OPTIONS = [
  { value: "pass", label: "В порядке" },
  { value: "fail", label: "Есть проблема" },
] as const;

interface Props {
  machine: Pick<OperatorMachine, "id" | "inventoryNumber" | "model">;
  check: PendingRepairCheck;
}

/** After a repair the operator confirms that the fault is gone, or reports it again. */
export function OperatorRepairCheck({ machine, check }: Props) {
  const { text } = useTheme();
  const { downtimeId, number, dueAt, checklist = [] } = check;
  const [given, setGiven] = useState<CheckAnswers>({});
  // Worked out anew on each render. With two steps, one "pass" alone allows nothing and asks for
  // the rest; "pass" and "fail" allow only the repeat; two passes allow only the confirmation.
  // Without steps both buttons are enabled at once.
  const { answers, isHalfAnswered, mayConfirm, mayRepeat } = checkOutcome(check, given);
  const hasSteps = checklist.length > 0;
  const confirm = useChange({
    send: () =>
      api(at("operator", "repair-checks", downtimeId, "confirm"), {
        method: "PUT",
        body: hasSteps ? { answers } : {},
      }),
    // Taken means that no machine in the operator's list carries a check with this downtimeId any
    // more. A different check on the same machine does not count against it.
    taken: () =>
      becomes(
        operatorMachines(),
        (machines) => !machines.some(({ repairCheck }) => repairCheck?.downtimeId === downtimeId),
      ),
    refused: ["Проверка", "Проверьте связь"],
  });
  // Matched by downtime, not by machine, so an ordinary report on the same machine does not hide
  // the check.
  const isReported = useWaiting(reportOutbox, useSession().user?.id).some(
    ({ repeatForDowntimeId }) => repeatForDowntimeId === downtimeId,
  );
  const heading = { text: "Проверка после ремонта", kind: "heading" } as const;
  // The early returns must stay below the hooks, which React needs to run in the same order on
  // each render. While the report waits, the repair cannot be confirmed here.
  if (isReported) return <Lines of={[heading, "Сообщение ждёт связи"]} />;
  const later = scheduledText(check);
  if (later) return <Text style={text.secondary}>{later}</Text>;
  // Sends nothing itself. Route parameters are text, so the answers travel as JSON; without steps
  // the spread of false adds no checkAnswers at all.
  const reportAgain = () =>
    router.push({
      pathname: "/operator/report",
      params: {
        equipmentId: machine.id,
        title: dots(machine.inventoryNumber, machine.model),
        repeatForDowntimeId: downtimeId,
        previousNumber: number,
        ...(hasSteps && { checkAnswers: JSON.stringify(answers) }),
      },
    });
  return (
    <>
      <Lines
        of={[
          heading,
          { text: `Заявка ${number}. Неисправность устранена?`, kind: "caption" },
          dueAt && { text: `Укажите результат до ${formatDateTime(dueAt)}`, kind: "caption" },
        ]}
      />
      {checklist.map(({ id, label }) => (
        <Choice
          key={id}
          label={label}
          value={given[id] ?? null}
          options={OPTIONS}
          onChange={(answer) => answer && setGiven({ ...given, [id]: answer })}
        />
      ))}
      <Lines
        of={[
          isHalfAnswered && { text: "Не хватает: ответы на все вопросы", kind: "secondary", tone: "warn" },
        ]}
      />
      <PrimaryButton
        secondary
        title="Неисправность устранена"
        busy={confirm.busy}
        disabled={!mayConfirm}
        onPress={confirm.run}
      />
      <PrimaryButton
        secondary
        title="Неисправность повторилась"
        disabled={!mayRepeat || confirm.busy}
        onPress={reportAgain}
      />
    </>
  );
}
