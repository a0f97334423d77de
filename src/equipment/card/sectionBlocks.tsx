/*
 * Maps each section name to the component that draws it, all taking the same MachineView. Small
 * sections are written in the table as adapters that pick the fields another component needs, and
 * longer ones are functions below it. Whether a section appears at all is decided by
 * machineSections, so the blocks mostly just draw; their fallbacks for absent data satisfy
 * optional types. The table lives at module level, which keeps the component identities stable
 * between renders and so preserves the state inside the sections.
 */
import { router } from "expo-router";
import type { ComponentType } from "react";
import { Text } from "react-native";
import { CatalogDedup } from "@/company/CatalogDedup";
import { FleetReliability } from "@/fleet/reliability/FleetReliability";
import { FleetRepeatRepairs } from "@/fleet/repeats/FleetRepeatRepairs";
import { FleetTaskHistory } from "@/fleet/steps/FleetTaskHistory";
import { FleetSubstitution } from "@/fleet/substitution/FleetSubstitution";
import { PhotoStrip } from "@/media/PhotoStrip";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import { EquipmentDowntimeSection } from "@/operator/downtime/EquipmentDowntimeSection";
import { EquipmentInspectionsSection } from "@/operator/inspection/EquipmentInspectionsSection";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { EquipmentCommercialWarranty } from "@/warranty/commercial/EquipmentCommercialWarranty";
import { FleetWarrantyVisits } from "@/warranty/visit/FleetWarrantyVisits";
import { EquipmentDocumentsSection } from "../documents/EquipmentDocumentsSection";
import { changedPart, externalRepairLines, passportRows } from "./cardRules";
import { EquipmentLocationSection } from "./EquipmentLocationSection";
import { EquipmentMeasurements } from "./EquipmentMeasurements";
import { EquipmentOperatorsSection } from "./EquipmentOperatorsSection";
import { ExternalRepairDetail } from "./ExternalRepairDetail";
import { HistorySection } from "./HistorySection";
import type { EquipmentHistoryRow, RepairWarranty } from "./historyRecords";
import type { MachineSectionName } from "./machineSections";
import type { MachineView } from "./machineView";
import { OpenAct } from "./OpenAct";
import { RepeatUnderWarranty } from "./RepeatUnderWarranty";

/** What each section of a machine's card draws. */
export const MACHINE_BLOCKS: { readonly [S in MachineSectionName]: ComponentType<MachineView> } = {
  head: Head,
  fleetHistory: HistorySection,
  duplicates: ({ machine }) => <CatalogDedup id={machine.id} kind="equipment" />,
  passport: Passport,
  // The default covers photos being undefined. The section's condition asks for at least one
  // photo, so on the card the title doesn't count 0.
  photos: ({ machine: { photos = [] } }) => (
    <Section title={`Фото машины · ${photos.length}`}>
      <PhotoStrip photos={photos} label="Фото машины" />
    </Section>
  ),
  // The machine may lack either field: location becomes null and operators an empty list before
  // they are handed on.
  location: ({ machine: { id, location, operators = [] } }) => (
    <EquipmentLocationSection equipmentId={id} location={location ?? null} operators={operators} />
  ),
  downtime: ({ machine: { id } }) => <EquipmentDowntimeSection equipmentId={id} />,
  warrantyVisits: ({ machine }) => <FleetWarrantyVisits equipmentId={machine.id} />,
  operators: ({ machine: { id, operators = [] } }) => (
    <EquipmentOperatorsSection equipmentId={id} operators={operators} />
  ),
  inspections: ({ machine }) => <EquipmentInspectionsSection equipmentId={machine.id} />,
  documents: ({ machine }) => <EquipmentDocumentsSection equipmentId={machine.id} />,
  fleetSteps: ({ machine: { id } }) => <FleetTaskHistory target={{ equipmentId: id }} />,
  repeatRepairs: ({ machine: { id } }) => <FleetRepeatRepairs id={id} />,
  substitution: ({ machine: { id } }) => <FleetSubstitution id={id} />,
  reliability: ({ machine: { id } }) => <FleetReliability equipmentId={id} />,
  // Opens the past repair form for this machine. A machine without a client sends an empty string
  // as clientId, so the parameter is present in both cases.
  pastRepair: ({ machine: { id, clientId } }) => (
    <PrimaryButton
      secondary
      title="+ Ремонт до КАЛВОР"
      onPress={() =>
        router.push({
          pathname: "/equipment/past-repair",
          params: { equipmentId: id, clientId: clientId ?? "" },
        })
      }
    />
  ),
  // Stands in for the list when the server answered 403. The button for a past repair can still
  // appear just above it, as its condition accepts a refusal.
  historyRefused: () => (
    <Lines
      of={[
        {
          text: "История работ откроется, когда у вас будет заявка по этой машине.",
          kind: "secondary",
        },
      ]}
    />
  ),
  // The unit is part of the key because one part may be counted in two units: the same name and
  // article in litres and in pieces are two rows, and without the unit their keys would collide.
  changedParts: ({ history }) => (
    <Section title="Что меняли">
      {history?.topParts.map((part) => (
        <Row key={dots(part.name, part.article, part.unit)} {...changedPart(part)} />
      ))}
    </Section>
  ),
  // Passes whole history rows; measurements is optional on them, so some entries may carry none.
  measurements: ({ history }) => <EquipmentMeasurements entries={history?.requests ?? []} />,
  // The flatMap filters and narrows in one step: a repair with a warranty becomes one entry, one
  // without adds nothing. Warranty therefore receives a value that is never null, which a plain
  // filter on the rows wouldn't tell the type checker by itself.
  warranties: ({ history }) => (
    <Section title="Гарантии на ремонты">
      <Entries
        of={(history?.requests ?? []).flatMap(({ id, number, title, warranty }) =>
          warranty ? { id, number, title, warranty } : [],
        )}
      >
        {(repair) => <Warranty {...repair} />}
      </Entries>
    </Section>
  ),
  commercialWarranty: ({ machine }) => <EquipmentCommercialWarranty id={machine.id} />,
  externalRepairs: ExternalRepairs,
  history: HistorySection,
  historyLoading: () => <Spinner />,
};

/**
 * The heading is one template string, so manufacturer and model form a single text child.
 */
function Head({ machine: { inventoryNumber, manufacturer, model, kind } }: MachineView) {
  const { text } = useTheme();
  return (
    <Group>
      <Text style={text.mono}>{inventoryNumber}</Text>
      <Text role="heading" style={text.heading}>{`${manufacturer} ${model}`}</Text>
      <Text style={text.secondary}>{kind}</Text>
    </Group>
  );
}

/**
 * The time comes from useMinute and goes into passportRows, where it decides whether the warranty
 * is running or over. Labels are distinct within a passport, which makes them usable as keys.
 */
function Passport({ machine, ownerName }: MachineView) {
  const now = useMinute();
  return (
    <Section title="Паспорт">
      {passportRows(machine, ownerName, now).map((row) => (
        <Row key={row.label} {...row} />
      ))}
    </Section>
  );
}

interface WarrantyProps extends Pick<EquipmentHistoryRow, "id" | "number" | "title"> {
  warranty: RepairWarranty;
}

/**
 * The four warranty fields are independent. A repair can have a date for labour and none for
 * parts, and the two buttons follow their own flags and not the dates. No date is compared with
 * today here, so a day already past is still written as the end.
 */
function Warranty({ id, number, title, warranty }: WarrantyProps) {
  const { laborUntil, partsUntil, act, canLink } = warranty;
  return (
    <>
      <Lines
        of={[
          dots(number, title),
          laborUntil && { text: `На работы до ${formatIsoDate(laborUntil)}`, kind: "secondary" },
          partsUntil && { text: `На детали до ${formatIsoDate(partsUntil)}`, kind: "secondary" },
        ]}
      />
      {act && <OpenAct requestId={id} number={number} />}
      {canLink && <RepeatUnderWarranty requestId={id} />}
    </>
  );
}

/**
 * Shown for an empty list too, where the sentence below takes the place of the entries.
 */
function ExternalRepairs({ machine, history }: MachineView) {
  const { text } = useTheme();
  // These records have no id. The number serves as the key in the list, and together with the
  // machine's id it is what the detail query asks the server for, so it has to be unique within
  // one machine.
  const repairs = history?.externalRepairs ?? [];
  return (
    <Section title="Работы других организаций">
      {repairs.length === 0 && <Text style={text.secondary}>Завершённых работ по этой машине пока нет.</Text>}
      <Entries of={repairs} by={(repair) => repair.number}>
        {(repair) => (
          <>
            <Lines of={externalRepairLines(repair)} />
            <ExternalRepairDetail equipmentId={machine.id} number={repair.number} />
          </>
        )}
      </Entries>
    </Section>
  );
}
