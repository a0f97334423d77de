/*
 * Groups the machines by site and lists them under a title with the site's name and their number,
 * each machine linking to its own page. A small fleet is listed openly; a larger one gets a
 * foldable group for each site. The overview is used only for the text on why a machine does not
 * work, so the list can be drawn before it arrives.
 */
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { dots, plural } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines, type RichLine } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { Tap } from "@/ui/Tap";
import { TAP_SIZE, useTheme } from "@/ui/theme";
import { useOneOpen } from "@/ui/useOneOpen";
import { Details } from "../Details";
import { groupByLocation } from "../equipmentLocation";
import type { FleetOverview } from "./fleetRecords";
import type { FleetView } from "./fleetSections";
import { siteMachineText } from "./fleetTexts";

/** So many machines are all shown at once; of more, each site keeps its own folded. */
const FEW = 12;

/** Which machines are on which site. */
export function SiteMachines({ machines, overview }: FleetView) {
  // One state for all the sites, passed to each `Details` with the site's id to tell them apart.
  const sites = useOneOpen();
  return (
    <Section title="Где машины">
      <Entries of={groupByLocation(machines)} by={({ site }) => site?.id ?? ""}>
        {({ site, machines: here }) => {
          // Machines with no known site form a group with an empty id, the same value that
          // `Entries` gets as its key.
          const id = site?.id ?? "";
          const title: RichLine = {
            text: dots(
              site?.name ?? "Объект не известен",
              `${here.length} ${plural(here.length, "машина", "машины", "машин")}`,
            ),
            tone: site ? "paper" : "smoke",
          };
          // A function, so that a foldable site gets it uncalled, while an open group calls it at
          // once.
          const list = () =>
            here.map((machine) => <Machine key={machine.id} machine={machine} overview={overview} />);
          // The count is of all machines, not of this site's: with 13 machines every site folds,
          // even one that holds a single machine.
          return machines.length > FEW ? (
            <Details of={[title]} id={id} among={sites}>
              {list}
            </Details>
          ) : (
            <Group>
              <Lines of={[title]} />
              {list()}
            </Group>
          );
        }}
      </Entries>
    </Section>
  );
}

function Machine({ machine, overview }: { machine: Equipment; overview: FleetOverview | undefined }) {
  const { text, tone } = useTheme();
  // Renamed because `text` already holds the theme's text styles. A null `state` adds nothing
  // after the line.
  const { text: line, state } = siteMachineText(machine, overview);
  return (
    <Tap role="link" onPress={() => router.push(`/equipment/${machine.id}`)} style={styles.machine}>
      <Text style={[text.secondary, tone.blazeText]}>
        {line}
        {state && <Text style={state.kind === "stopped" ? tone.crit : tone.warn}>{` · ${state.text}`}</Text>}
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({ machine: { minHeight: TAP_SIZE, justifyContent: "center" } });
