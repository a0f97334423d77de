/*
 * Reads one machine by the id in the route, along with its work history and, for a machine without
 * a client, the name of the company that owns it. The query results and the user's rights become
 * one view object, which machineSections turns into an ordered list of names and MACHINE_BLOCKS
 * turns into components. Sections render inside Loaded, and only once there is a session user.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Fragment } from "react";
import { statusOf } from "@/core/errors";
import { useCan, useSession } from "@/core/session";
import { LedTo } from "@/ui/LedTo";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { equipmentDetail, equipmentHistory, equipmentOwner } from "./cardQueries";
import { type MachineSectionName, machineSections } from "./machineSections";
import type { MachineView } from "./machineView";
import { MACHINE_BLOCKS } from "./sectionBlocks";

/** One machine: what it is, where it stands, what was done to it. */
export function EquipmentScreen() {
  // What an operator reads of his machine's papers leads straight to them.
  const { id, part } = useLocalSearchParams<{ id: string; part?: MachineSectionName }>();
  const { user } = useSession();
  const can = useCan();
  const machine = useQuery(equipmentDetail(id));
  const history = useQuery(equipmentHistory(id, user?.companyMode));
  const historyState = stateOf(history);
  // False until the machine has arrived, so the owner query waits for it and is never sent for a
  // client's machine.
  const isOwn = !!machine.data && !machine.data.clientId;
  const owner = useQuery({ ...equipmentOwner(user?.companyId), enabled: isOwn && !!user });
  return (
    <Screen refresh={[machine, history]} loading={machine}>
      <Loaded of={machine} missing="Машина не найдена или нет связи">
        {(record) =>
          user && (
            <Sections
              part={part}
              machine={record}
              ownerName={owner.data?.name}
              user={user}
              // What was read before he lost the right to it.
              history={historyState === "refused" ? undefined : history.data}
              historyState={historyState}
              writesDocuments={can("document:write")}
            />
          )
        }
      </Loaded>
    </Screen>
  );
}

/**
 * Reduces a query to one word. The loading check comes first, and a 403 is told apart from other
 * errors because the sections treat a refusal differently from a failed refresh.
 */
function stateOf(history: { isLoading: boolean; error: Error | null }): MachineView["historyState"] {
  if (history.isLoading) return "loading";
  // This word alone doesn't promise data, so sections that need records check history as well.
  if (!history.error) return "loaded";
  return statusOf(history.error) === 403 ? "refused" : "failed";
}

function Sections({ part, ...view }: MachineView & { part: MachineSectionName | undefined }) {
  return machineSections(view).map((name) => {
    const Block = MACHINE_BLOCKS[name];
    // A part that matches no shown section marks nothing, and the card simply opens from the top.
    const Place = name === part ? LedTo : Fragment;
    return (
      <Place key={name}>
        <Block {...view} />
      </Place>
    );
  });
}
