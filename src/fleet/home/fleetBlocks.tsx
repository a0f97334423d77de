/*
 * Maps each section's name to the component that draws it. All of them take the same view, though
 * many ignore it and are drawn without any of its data. Which sections appear, and in what order,
 * is settled by `fleetSections`; the blocks only draw. The mapped type demands an entry for every
 * name, so a new section does not compile until it has its block here.
 */
import { router } from "expo-router";
import type { ComponentType } from "react";
import { Text } from "react-native";
import { formatRub } from "@/model/money/roubles";
import { Entries } from "@/ui/Entries";
import { ErrorText } from "@/ui/ErrorText";
import { Lines } from "@/ui/Lines";
import { LinkLines } from "@/ui/LinkLines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { FleetWarrantyVisits } from "@/warranty/visit/FleetWarrantyVisits";
import { FleetAttention } from "../attention/FleetAttention";
import { FleetCalendar } from "../calendar/FleetCalendar";
import { FleetDispatcherCovers } from "../covers/FleetDispatcherCovers";
import { FleetHandover } from "../handover/FleetHandover";
import { FleetRepairQualityReport } from "../quality/FleetRepairQualityReport";
import { FleetReliability } from "../reliability/FleetReliability";
import { FleetRescheduleQueue } from "../reschedules/FleetRescheduleQueue";
import { FleetVisitDelays } from "../reschedules/FleetVisitDelays";
import { FleetPersonalTasks } from "../steps/FleetPersonalTasks";
import { Tiles } from "../Tiles";
import type { FleetSectionName, FleetView } from "./fleetSections";
import { budgetMonths, fleetTiles, idleText, replacementLines } from "./fleetTexts";
import { SiteMachines } from "./SiteMachines";
import { StoppedMachines } from "./StoppedMachines";

/** What each section of the fleet's home draws. */
export const FLEET_BLOCKS: { readonly [S in FleetSectionName]: ComponentType<FleetView> } = {
  // Plain links that need no data from the view.
  links: () => (
    <>
      <PrimaryButton title="Техника" onPress={() => router.push("/equipment")} />
      <PrimaryButton
        secondary
        title="Гарантийные выезды"
        onPress={() => router.push("/fleet-warranty-visits")}
      />
    </>
  ),
  loading: () => <Spinner />,
  // Says to pull down because that is what refetches the overview in `FleetScreen`.
  failed: () => <ErrorText text="Не удалось загрузить — проверьте связь и потяните вниз" />,
  covers: () => <FleetDispatcherCovers />,
  warrantyVisits: () => <FleetWarrantyVisits />,
  tasks: () => <FleetPersonalTasks />,
  // The overview may be undefined in the view, and its lists may be absent from it; either way the
  // block gets empty lists.
  attention: ({ overview }) => (
    <FleetAttention
      items={overview?.attention ?? []}
      branches={overview?.branches ?? []}
      pending={overview?.pendingHandovers ?? []}
      repairChecks={overview?.repairCheckQueue ?? []}
    />
  ),
  // Any role other than these two gets the section with `editable` false.
  handover: ({ user: { role } }) => <FleetHandover editable={role === "ADMIN" || role === "DISPATCHER"} />,
  calendar: () => <FleetCalendar />,
  reschedules: () => <FleetRescheduleQueue />,
  repairQuality: () => <FleetRepairQualityReport />,
  reliability: () => <FleetReliability />,
  visitDelays: () => <FleetVisitDelays />,
  // Without an overview nothing is drawn. After a failed refresh the earlier overview may still be
  // there, and the tiles then stand beside the error.
  tiles: ({ overview }) => overview && <Tiles of={fleetTiles(overview)} />,
  // One line of text for all idle machines together, not a line for each.
  idle: ({ overview }) => (
    <Lines of={[{ text: idleText(overview?.idle ?? []), kind: "secondary", tone: "warn" }]} />
  ),
  // The same list from which `FleetScreen` takes the title of the bar, so the two titles agree.
  stopped: ({ overview }) => <StoppedMachines machines={overview?.stopped ?? []} />,
  sites: SiteMachines,
  budget: Budget,
  // Only rows marked `worst` are listed, in the order they came. A row has its id inside
  // `equipment`, hence the explicit `by`.
  replacement: ({ replacement }) => (
    <Section title="Дорогие машины за год">
      <Entries of={replacement?.rows.filter(({ worst }) => worst) ?? []} by={(row) => row.equipment.id}>
        {(row) => <LinkLines of={replacementLines(row)} to={`/equipment/${row.equipment.id}`} />}
      </Entries>
    </Section>
  ),
  // Drawn from whatever percentage is in the view; leaving the line out at 100 is up to
  // `fleetSections`.
  readiness: ({ readiness }) => {
    const text = `Данные парка заполнены на ${readiness?.percent} % — подробно в вебе, «Готовность данных».`;
    return <Lines of={[{ text, kind: "caption" }]} />;
  },
};

/**
 * A component of its own because it calls a hook for the theme; the hook stands before the early
 * return, so that it runs on every render.
 */
function Budget({ budget }: FleetView) {
  const { text } = useTheme();
  // The budget is undefined while it is being read, and stays so for a branch's user, whose read
  // is disabled.
  if (!budget) return null;
  return (
    <Section title={`Бюджет на 3 месяца · ${formatRub(budget.totals.all)}`}>
      {budgetMonths(budget).map(({ total, parts }) => (
        <Text key={total} style={text.body}>
          {total}
          <Text style={text.caption}>{parts}</Text>
        </Text>
      ))}
    </Section>
  );
}
