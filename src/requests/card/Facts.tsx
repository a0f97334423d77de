/*
 * Lays out the plain facts of a request in titled sections: the task, parts, machine, signature
 * and warranty claim. The sections take their data from the card view and send nothing to the
 * server. Optional values drop their own row, while a missing signature or failed unit drops the
 * whole section.
 */
import { Text, View } from "react-native";
import { maintenanceText } from "@/equipment/maintenance";
import { CLAIM_VERDICT_LABELS, FAILURE_CAUSE_LABELS } from "@/model/requests/failures";
import { REQUEST_TYPE_LABELS } from "@/model/requests/requestCodes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { partAmount, pickupNote } from "./cardTexts";
import type { CardView } from "./cardView";

/**
 * The description is shown as it came, with the request type in words below it.
 */
export function TaskSection({ request: { description, type } }: CardView) {
  const { text } = useTheme();
  return (
    <Section title="Что нужно сделать">
      <Group>
        <Text style={text.body}>{description}</Text>
        <Text style={text.caption}>{REQUEST_TYPE_LABELS[type]}</Text>
      </Group>
    </Section>
  );
}

/**
 * The list is not checked for being empty: with no parts the section would still show its title.
 */
export function PartsSection({ request: { parts, status } }: CardView) {
  const { colors, text } = useTheme();
  // The heading follows the status, not the parts: ON_OBJECT still reads as parts for the works,
  // CLOSED as parts used up.
  const areUsed = status === "COMPLETED_BY_ENGINEER" || status === "CLOSED";
  return (
    <Section title={areUsed ? "Израсходованные запчасти" : "Запчасти к работам"}>
      {parts.map((part) => {
        // An empty note adds no line under the part.
        const note = pickupNote(part);
        return (
          <View key={part.id}>
            <Row label={dots(part.name, part.article)} value={partAmount(part)} />
            {note && <Text style={[text.caption, { color: colors.blazeText }]}>{note}</Text>}
          </View>
        );
      })}
    </Section>
  );
}

/**
 * Hours reported by the customer are compared with null, not tested for truth, so a reported 0
 * still gets its row. They stand beside the machine's own hours and don't replace them. The
 * maintenance row appears only when the view carries maintenance data.
 */
export function MachineSection({ request: { equipment, reportedEngineHours }, maintenance }: CardView) {
  const { inventoryNumber, manufacturer, model, kind, engineHours } = equipment;
  return (
    <Section title="Техника">
      <Group gap="sm">
        <Row label="Номер техники" value={inventoryNumber} />
        <Row label="Модель" value={`${manufacturer} ${model}`} />
        <Row label="Тип" value={kind} />
        <Row label="Моточасы" value={formatNumber(engineHours)} />
        {reportedEngineHours !== null && (
          <Row label="Со слов заказчика" value={`${formatNumber(reportedEngineHours)} мото·ч`} />
        )}
        {maintenance && <Row label="Плановое ТО" value={maintenanceText(maintenance)} />}
      </Group>
      <Lines
        of={[
          {
            text: "Карточка машины и что с ней делали →",
            to: { pathname: "/equipment/[id]", params: { id: equipment.id } },
          },
        ]}
      />
    </Section>
  );
}

/**
 * Signer and time come from one object, so they appear together or not at all.
 */
export function SignatureSection({ request: { customerSignature } }: CardView) {
  if (!customerSignature) return null;
  return (
    <Section title="Подпись заказчика">
      <Group gap="sm">
        <Row label="Подписал" value={customerSignature.signerName} />
        <Row label="Когда" value={formatDateTime(customerSignature.signedAt)} />
      </Group>
    </Section>
  );
}

/** What a warranty request is about. */
export function ClaimSection({ request: { claim } }: CardView) {
  // The failed unit is the key to the section: without it, even a claim that has a cause or a
  // verdict shows nothing.
  if (!claim?.failedUnit) return null;
  // The part's number, serial and batch are independent, and each row needs only its own value.
  // The verdict row is there in either case, because a claim still undecided must say so.
  const { failedUnit, failureCause, failedPartNumber, failedPartSerial, failedPartBatch, verdict } = claim;
  return (
    <Section title="Рекламация">
      <Group gap="sm">
        <Row label="Узел" value={failedUnit} />
        {failureCause && <Row label="Причина" value={FAILURE_CAUSE_LABELS[failureCause]} />}
        {failedPartNumber && <Row label="Номер детали" value={failedPartNumber} />}
        {failedPartSerial && <Row label="Серийный номер" value={failedPartSerial} />}
        {failedPartBatch && <Row label="Партия" value={failedPartBatch} />}
        <Row label="Решение" value={verdict ? CLAIM_VERDICT_LABELS[verdict] : "ещё нет"} />
      </Group>
    </Section>
  );
}
