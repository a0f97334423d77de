/*
 * Reads the data of the fleet's home, gathers it into one view and draws the sections that
 * `fleetSections` picks from it. Budget and replacement are read only for a user without a branch
 * of his own. Only the first sections are drawn until `useOpened` says otherwise. The state from
 * `useBelow` ties three places together: the screen, the section of stopped machines and the bar
 * that leads down to it.
 */
import { useQuery } from "@tanstack/react-query";
import { StyleSheet, View } from "react-native";
import { useSession } from "@/core/session";
import type { Place } from "@/ui/inSight";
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
import { stoppedTitle } from "./fleetTexts";
import { useBelow } from "./useBelow";
import { WayDown } from "./WayDown";

/** So many sections fill a phone's screen. */
const FIRST_SECTIONS = 4;

/** Where a fleet's office starts: what stands, what needs somebody, and who does what about it. */
export function FleetScreen() {
  const { user } = useSession();
  // False until the user is known, so the two company reads do not start too early.
  const ofCompany = !!user && !user.fleetBranchName;
  const overview = useQuery(fleetOverview());
  const readiness = useQuery(fleetDataReadiness());
  const machines = useQuery(fleetMachines());
  const budget = useQuery({ ...fleetBudget(), enabled: ofCompany });
  const replacement = useQuery({ ...fleetReplacement(), enabled: ofCompany });
  // `refetch` runs even a disabled query, so for a branch's user the company reads must be left
  // out of this list, not just disabled.
  const others = [readiness, machines, ...(ofCompany ? [budget, replacement] : [])];
  const stopped = useBelow();
  // Empty until the overview is read, which keeps the bar hidden.
  const stopping = overview.data?.stopped ?? [];
  return (
    <View style={styles.screen}>
      <Screen
        refresh={[
          {
            // The others come when they come: the overview is what was pulled for.
            refetch() {
              for (const other of others) void other.refetch();
              // Only this promise is returned, so a slow budget does not hold up the pull to
              // refresh.
              return overview.refetch();
            },
          },
        ]}
        {...stopped.screen}
      >
        {user && (
          <Sections
            view={{
              user,
              overview: overview.data,
              overviewState: overview.isLoading ? "loading" : overview.error ? "failed" : "loaded",
              machines: machines.data?.items ?? [],
              budget: budget.data,
              replacement: replacement.data,
              readiness: readiness.data,
            }}
            stopped={stopped.part}
          />
        )}
      </Screen>
      {stopped.isBelow && stopping.length > 0 && (
        <WayDown title={stoppedTitle(stopping)} press={stopped.goThere} />
      )}
    </View>
  );
}

function Sections({ view, stopped }: { view: FleetView; stopped: Place }) {
  const isOpened = useOpened();
  // The order comes from `fleetSections`, and the cut counts sections, not their height. An
  // undefined end makes `slice` keep them all.
  return fleetSections(view)
    .slice(0, isOpened ? undefined : FIRST_SECTIONS)
    .map((name) => {
      const Block = FLEET_BLOCKS[name];
      // Only this section needs a wrapper: the ref marks the place that the bar leads to.
      return name === "stopped" ? (
        <View key={name} ref={stopped}>
          <Block {...view} />
        </View>
      ) : (
        <Block key={name} {...view} />
      );
    });
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
