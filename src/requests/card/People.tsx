/*
 * Shows the people and places around a request: who performs it, the client, the site and who
 * assigned it. Phone numbers become call buttons beside the person they belong to, and missing
 * details leave out their row. The performer section also brings in the steps recorded for an
 * outside contractor.
 */
import { Text } from "react-native";
import { CONTACTS_AFTER_PREPAYMENT } from "@/model/exchange/exchange";
import { formatDateTime } from "@/model/time/dates";
import { CallButton } from "@/ui/CallButton";
import { Group } from "@/ui/Group";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { AssigneeSeen } from "./AssigneeSeen";
import { plannedHoursText, siteGap } from "./cardTexts";
import type { CardView } from "./cardView";
import { ExternalSteps } from "./ExternalSteps";
import { RouteButton } from "./RouteButton";

/** Who does the works, for those who assign them. */
export function PerformerSection({ request }: CardView) {
  const { text } = useTheme();
  // The order of the checks matters: an assigned engineer wins over an agreement, and only then
  // does an external agreement count. An agreement that is not external falls through to the last
  // case and reads as not assigned.
  const { assignedTo, agreement, plannedAt, plannedHours } = request;
  if (assignedTo) {
    // AssigneeSeen decides for itself whether to add a row, and does so only while the status is
    // ASSIGNED. Planned hours are compared with null, so a 0 would still be shown.
    return (
      <Section title="Исполнитель">
        <Group gap="sm">
          <Row label="Инженер" value={assignedTo.fullName} />
          <AssigneeSeen request={request} />
          {plannedAt && <Row label="Плановый срок" value={formatDateTime(plannedAt)} />}
          {plannedHours !== null && <Row label="Длительность" value={plannedHoursText(plannedHours)} />}
        </Group>
        {assignedTo.phone && <CallButton phone={assignedTo.phone} who="инженеру" />}
      </Section>
    );
  }
  // The planned time is the same field as for an engineer, but here it is worded as the
  // contractor's promise to arrive.
  if (agreement?.external) {
    return (
      <Section title="Исполнитель">
        <Group gap="sm">
          <Row label="Внешний подрядчик" value={agreement.name} />
          {plannedAt && <Row label="Обещал приехать" value={formatDateTime(plannedAt)} />}
        </Group>
        {agreement.phone && <CallButton phone={agreement.phone} who="подрядчику" />}
        <ExternalSteps request={request} />
      </Section>
    );
  }
  return (
    <Section title="Исполнитель">
      <Text style={text.secondary}>Не назначен</Text>
    </Section>
  );
}

/**
 * The name has a row whenever there is a client; contact, address and phone each depend on their
 * own value.
 */
export function ClientSection({ request: { client } }: CardView) {
  if (!client) return null;
  const { name, contactName, address, phone } = client;
  return (
    <Section title="Клиент">
      <Group gap="sm">
        <Row label="Наименование" value={name} />
        {contactName && <Row label="Контакт" value={contactName} />}
        {address && <Row label="Адрес" value={address} />}
      </Group>
      {phone && <CallButton phone={phone} who="клиенту" />}
    </Section>
  );
}

/** Where to drive, and whom to call there. */
export function SiteSection(view: CardView) {
  const { colors, text } = useTheme();
  // The address is left out when it merely repeats the name, so a site named after its street
  // shows one row, not two. The note on contacts after prepayment needs three things at once: a
  // source, an outstanding prepayment and no phone. As soon as a phone is there, the call button
  // takes its place.
  const { site, contactName, contactPhone, source, awaitingPrepayment } = view.request;
  // What is lacking about the site is worked out from the whole view, not from the site alone.
  const gap = siteGap(view);
  return (
    <Section title="Объект">
      <Group gap="sm">
        <Row label="Наименование" value={site.name} />
        {site.address && site.address !== site.name && <Row label="Адрес" value={site.address} />}
      </Group>
      <RouteButton site={site} />
      {contactName && <Row label="Контакт на объекте" value={contactName} />}
      <Group gap="sm">
        {contactPhone && <CallButton phone={contactPhone} who="на объект" />}
        {source && awaitingPrepayment && !contactPhone && (
          <Text style={text.secondary}>{CONTACTS_AFTER_PREPAYMENT.contractor}</Text>
        )}
        {gap && <Text style={[text.secondary, { color: colors.warn }]}>{gap}</Text>}
      </Group>
    </Section>
  );
}

/**
 * The section needs an assigner; his phone is optional and adds only the button.
 */
export function AssignerSection({ request: { assignedBy } }: CardView) {
  if (!assignedBy) return null;
  return (
    <Section title="Назначил">
      <Row label="Диспетчер" value={assignedBy.fullName} />
      {assignedBy.phone && <CallButton phone={assignedBy.phone} who="диспетчеру" />}
    </Section>
  );
}
