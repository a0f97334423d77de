/*
 * Draws one of the operator's machines as a card: its state and documents, a repair check if one
 * is due, and the buttons for what can be done with it. The buttons follow the machine's state: a
 * downtime takes away the start of a shift and brings the button that ends it. Most buttons only
 * open a screen and hand over what they know as route parameters; ending a downtime is done here,
 * through tellWorking and closeDowntime.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { requestPath } from "@/model/requests/requestLinks";
import { Card } from "@/ui/Card";
import { ChangeButton } from "@/ui/ChangeButton";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { Tap } from "@/ui/Tap";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { closeDowntime, tellWorking } from "../downtime/closeDowntime";
import type { OperatorMachine } from "../operatorRecords";
import { operatorMachines } from "../queries";
import { OperatorRepairCheck } from "../substitutions/OperatorRepairCheck";
import { documentsLine, inspectionLine, machineFacts, machineState, machineTitle } from "./machineRules";

interface Props {
  machine: OperatorMachine;
  /** No shift of the operator runs. */
  mayStart: boolean;
}

/**
 * The repair check is keyed by its downtime, so whatever it holds for one downtime is dropped when
 * another takes its place.
 */
export function MachineCard({ machine, mayStart }: Props) {
  const { text } = useTheme();
  const { id, inventoryNumber, manufacturer, model, repair, permit, downtime, repairCheck } = machine;
  // Without a repair this is empty: a tap on the heading then opens the machine's own page, and
  // the line about the request is left out.
  const request = repair && requestPath(repair.requestId);
  const named = { equipmentId: id, title: machineTitle(machine) };
  // Route parameters travel as text; the screen for engine hours reads the number back.
  const current = String(machine.engineHours);
  // The current minute is passed in so that a card left open past midnight drops yesterday's
  // inspection and offers the button again.
  const inspected = inspectionLine(machine, useMinute());
  // Also ranks the buttons: where a shift can't start, reporting a breakdown becomes the main one.
  const startsHere = mayStart && !downtime;
  return (
    <Card>
      <Group>
        <Tap
          aria-label={`Машина ${inventoryNumber}`}
          onPress={() => router.push(request ?? `/equipment/${id}`)}
        >
          <Text style={text.heading}>{`${manufacturer} ${model}`}</Text>
          <Lines of={[{ text: machineFacts(machine), mark: inventoryNumber, kind: "caption" }]} />
        </Tap>
        <Lines
          of={[
            machineState(machine),
            request && {
              text: `Заявка ${repair.number} — нажмите, чтобы открыть`,
              kind: "caption",
              to: request,
            },
            permit && {
              text: `${permit}. Сообщите механику — на проверке спросят удостоверение`,
              kind: "secondary",
              tone: "warn",
            },
            documentsLine(machine),
          ]}
        />
      </Group>
      {repairCheck && (
        <OperatorRepairCheck key={repairCheck.downtimeId} machine={machine} check={repairCheck} />
      )}
      {startsHere && (
        <PrimaryButton
          title="Начать смену"
          onPress={() =>
            router.push({
              pathname: "/operator/shift-start",
              params: { ...named, current, permit: permit ?? "" },
            })
          }
        />
      )}
      <PrimaryButton
        secondary={startsHere}
        title="Сообщить о поломке"
        onPress={() => router.push({ pathname: "/operator/report", params: named })}
      />
      <SideBySide buttons>
        <PrimaryButton
          secondary
          title="Моточасы"
          onPress={() => router.push({ pathname: "/operator/hours", params: { ...named, current } })}
        />
        {inspected ? (
          <Lines of={[inspected]} />
        ) : (
          <PrimaryButton
            secondary
            title="Осмотр перед сменой"
            onPress={() => router.push({ pathname: "/operator/inspection", params: named })}
          />
        )}
        {downtime && <BackToWork machine={machine} downtimeId={downtime.id} />}
        <PrimaryButton
          secondary
          title="История и документы"
          onPress={() => router.push(`/equipment/${id}`)}
        />
      </SideBySide>
    </Card>
  );
}

/**
 * The waiting reports are changed before the downtime is closed. The other way round, a report
 * still saying that the machine stands could reach the server after the close and begin a new
 * downtime. Whether the close took effect is judged by the downtime's id and not by the machine:
 * if d1 is gone but d2 has begun on the same machine, closing d1 still counts as done.
 */
function BackToWork({ machine, downtimeId }: { machine: OperatorMachine; downtimeId: string }) {
  const { id: equipmentId, inventoryNumber } = machine;
  return (
    <ChangeButton
      secondary
      title="Снова в работе"
      ask={() => ({
        title: `${inventoryNumber} снова в работе?`,
        text: "Простой закроется сейчас. Отметьте, только если машина действительно работает",
        yes: "Снова в работе",
      })}
      first={(user) => tellWorking(user, equipmentId)}
      send={(_, { user }) => closeDowntime(downtimeId, user)}
      taken={() =>
        becomes(
          operatorMachines(),
          (machines) => !machines.some(({ downtime }) => downtime?.id === downtimeId),
        )
      }
      refresh={[["operator"], ["equipment"]]}
      done={() => tell("Снова в работе", "Простой закрыт, диспетчер парка получил уведомление")}
    />
  );
}
