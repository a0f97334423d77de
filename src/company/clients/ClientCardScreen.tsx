/*
 * Loads a client, his machines and his requests by the id in the route and lays them out as one
 * card. The client's query decides whether the card appears at all, while machines and requests
 * are passed down as whole queries, so each section shows its own loading and failure. What the
 * user may do depends on his rights, his company's mode and the state of the client.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { useCan, useSession } from "@/core/session";
import type { Client } from "@/model/company/clientBodies";
import { modeHasClients } from "@/model/company/companies";
import { formatNumber } from "@/model/text/numbers";
import { formatDate } from "@/model/time/dates";
import { CallButton } from "@/ui/CallButton";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Row } from "@/ui/Row";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { CatalogDedup } from "../CatalogDedup";
import { clientDetail } from "../catalogQueries";
import { ClientMachines } from "./ClientMachines";
import { ClientRequests } from "./ClientRequests";
import { clientMachines, clientRequests } from "./clientQueries";
import { InvitationBlock } from "./InvitationBlock";
import { InvitationJournal } from "./InvitationJournal";
import { PortalLink } from "./PortalLink";

/** One client: his tie with the platform, his requisites, machines and latest requests. */
export function ClientCardScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  // The three queries need only the route id, so they start together instead of waiting for the
  // client.
  const client = useQuery(clientDetail(id));
  const machines = useQuery(clientMachines(id));
  const requests = useQuery(clientRequests(id));
  return (
    <Screen refresh={[client, machines, requests]} loading={client}>
      <Loaded of={client} missing="Не удалось загрузить. Проверьте связь">
        {(record) => (
          <>
            <ClientSections client={record} />
            <ClientMachines of={machines} />
            <ClientRequests of={requests} />
          </>
        )}
      </Loaded>
    </Screen>
  );
}

function ClientSections({ client }: { client: Client }) {
  const { text } = useTheme();
  const { user } = useSession();
  // An archived client is read-only even for a user with the right to write, which hides the
  // dedup, invitation and portal link blocks together.
  const mayWrite = useCan()("client:write") && client.isActive;
  const { id, name, kalvorJoinedAt, priorityDisabledAt, phone } = client;
  // Offered to a client who has not joined, or who joined and later turned priority off. One who
  // joined and kept it has nothing to confirm.
  const invites =
    mayWrite && user?.companyMode !== "FLEET_OWNER" && (!kalvorJoinedAt || !!priorityDisabledAt);
  // Worked out even without a join date, but the line below is shown only when there is one.
  const tie = priorityDisabledAt
    ? "Заказчик отключил приоритет"
    : `Связь подтверждена с ${formatDate(kalvorJoinedAt)}`;
  // Calling and the journal do not depend on `mayWrite`, so a user who may only read still gets
  // them, also for an archived client.
  return (
    <>
      <Group>
        <Text role="heading" style={text.heading}>
          {name}
        </Text>
        <Lines
          of={[
            !client.isActive && { text: "В архиве", tone: "crit" },
            !!kalvorJoinedAt && { text: tie, tone: "safe" },
          ]}
        />
      </Group>
      {mayWrite && !user?.fleetBranchName && <CatalogDedup id={id} kind="clients" />}
      {invites && <InvitationBlock client={client} />}
      <Requisites {...client} />
      {!!phone && <CallButton phone={phone} who="клиенту" />}
      {user && modeHasClients(user.companyMode) && <InvitationJournal clientId={id} />}
      {mayWrite && <PortalLink id={id} name={name} />}
    </>
  );
}

function Requisites({ inn, contactName, address, laborRate }: Client) {
  // Tested by type and not by truth, so a rate of 0 counts as the client's own; anything but a
  // number falls back to the organisation's.
  const rate = typeof laborRate === "number" ? `${formatNumber(laborRate)} ₽` : "как у организации";
  return (
    <Section title="Реквизиты">
      {!!inn && <Row label="ИНН" value={inn} />}
      {!!contactName && <Row label="Контакт" value={contactName} />}
      {!!address && <Row label="Адрес" value={address} />}
      <Row label="Нормо-час" value={rate} />
    </Section>
  );
}
