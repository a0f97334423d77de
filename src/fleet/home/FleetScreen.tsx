import { useQuery } from "@tanstack/react-query";
import { useSession } from "@/core/session";
import { Screen } from "@/ui/Screen";
import { useOpened } from "@/ui/useOpened";
import { FLEET_BLOCKS } from "./fleetBlocks";
import {
  fleetBudget,
  fleetDataReadiness,
  fleetMachines,
  fleetOverview,
  fleetReplacement,
} from "./fleetQueries";
import { type FleetView, fleetSections } from "./fleetSections";

/** So many sections fill a phone's screen. */
const FIRST_SECTIONS = 4;

/** Where a fleet's office starts: what stands, what needs somebody, and who does what about it. */
export function FleetScreen() {
  const { user } = useSession();
  const ofCompany = !!user && !user.fleetBranchName;
  const overview = useQuery(fleetOverview());
  const readiness = useQuery(fleetDataReadiness());
  const machines = useQuery(fleetMachines());
  const budget = useQuery({ ...fleetBudget(), enabled: ofCompany });
  const replacement = useQuery({ ...fleetReplacement(), enabled: ofCompany });
  return (
    <Screen refresh={[overview, readiness, machines, ...(ofCompany ? [budget, replacement] : [])]}>
      {user && (
        <Sections
          user={user}
          overview={overview.data}
          overviewState={overview.isLoading ? "loading" : overview.error ? "failed" : "loaded"}
          machines={machines.data?.items ?? []}
          budget={budget.data}
          replacement={replacement.data}
          readiness={readiness.data}
        />
      )}
    </Screen>
  );
}

function Sections(view: FleetView) {
  const isOpened = useOpened();
  return fleetSections(view)
    .slice(0, isOpened ? undefined : FIRST_SECTIONS)
    .map((name) => {
      const Block = FLEET_BLOCKS[name];
      return <Block key={name} {...view} />;
    });
}
