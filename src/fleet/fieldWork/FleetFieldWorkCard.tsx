/*
 * Loads the field work record of one repair and shows the sections that apply to it. A single
 * query feeds the card: its record is handed down, and each section appears by what the record
 * holds or by what it lets the user do. For the journey, the visit and the visit group a right
 * alone is enough, so that the first entry can be made while there is none yet.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { PhotoStrip } from "@/media/PhotoStrip";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { VisitGroup } from "./group/VisitGroup";
import { VisitGroupPreparation } from "./group/VisitGroupPreparation";
import { JourneyForm } from "./JourneyForm";
import { type FleetFieldWork, fleetFieldWork, type OperatorReport } from "./queries";
import { RepairWarranty } from "./RepairWarranty";
import { SiteReadinessCard } from "./site/SiteReadinessCard";
import { VisitForm } from "./visit/VisitForm";

/** What a fleet's repair on site needs before the engineer comes, and what its sides agree on. */
export function FleetFieldWorkCard({ id }: { id: string }) {
  const work = useQuery(fleetFieldWork(id));
  return (
    <Loaded
      of={work}
      failed={({ message }) => message}
      // It is read again by itself, and old data are no reason to press.
      retry={work.data ? undefined : "Повторить"}
    >
      {(record) => <FieldWork id={id} work={record} />}
    </Loaded>
  );
}

interface Props {
  id: string;
  work: FleetFieldWork;
}

function FieldWork({ id, work }: Props) {
  const { warranty, journey, canUpdateJourney, readiness, reports } = work;
  const { visit, canPropose, canConfirm, canGroupVisit, visitGroup } = work;
  // Site readiness waits for a confirmed visit, while the visit form is there as soon as a visit
  // exists or may be proposed or confirmed. The preparation needs an existing group: the right to
  // form one brings up VisitGroup alone.
  return (
    <>
      {warranty && <RepairWarranty id={id} warranty={warranty} />}
      {(journey || canUpdateJourney) && <JourneyForm id={id} work={work} />}
      {readiness.length > 0 && <Readiness items={readiness} />}
      {visit?.confirmedAt && <SiteReadinessCard id={id} work={work} />}
      {(visit || canPropose || canConfirm) && <VisitForm id={id} work={work} />}
      {(canGroupVisit || visitGroup) && <VisitGroup id={id} work={work} />}
      {visitGroup && <VisitGroupPreparation id={id} />}
      {reports.length > 0 && <OperatorReports reports={reports} />}
    </>
  );
}

/**
 * Any state besides WAIT and OK falls to the smoke tone, so an unfamiliar one is still drawn.
 */
const toneOf = (state: string) => (state === "WAIT" ? "warn" : state === "OK" ? "safe" : "smoke");

/**
 * The labels serve as React keys, so two items of one record must not share a label.
 */
const Readiness = ({ items }: { items: FleetFieldWork["readiness"] }) => {
  const { text, tone } = useTheme();
  return (
    <Section title="Готовность к выезду">
      <Group>
        {items.map(({ label, state, detail }) => (
          <Text key={label} style={text.body}>
            <Text style={tone[toneOf(state)]}>{label}</Text>
            {` · ${detail}`}
          </Text>
        ))}
      </Group>
    </Section>
  );
};

/**
 * Author and time stand above the text of each report, and the photo strip is left out when a
 * report has no photos.
 */
const OperatorReports = ({ reports }: { reports: readonly OperatorReport[] }) => {
  const { text } = useTheme();
  return (
    <Section title="Сообщения машинистов">
      <Entries of={reports}>
        {({ name, createdAt, description, photos }) => (
          <>
            <Group>
              <Text style={text.caption}>{dots(name, formatDateTime(createdAt))}</Text>
              <Text style={text.body}>{description}</Text>
            </Group>
            {photos.length > 0 && <PhotoStrip photos={photos} label={() => "Фото машиниста"} size={72} />}
          </>
        )}
      </Entries>
    </Section>
  );
};
