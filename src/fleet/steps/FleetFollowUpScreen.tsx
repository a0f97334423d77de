import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { fleetOverview } from "../home/fleetQueries";
import { FleetFollowUp } from "./FleetFollowUp";
import { type EventKey, isEvent } from "./stepQueries";

/** The next step of one event of the fleet. */
export function FleetFollowUpScreen() {
  const event = useLocalSearchParams() as unknown as EventKey;
  const overview = useQuery(fleetOverview());
  const found = overview.data?.attention?.find(isEvent(event));
  // An event that is over meanwhile must not take the form away with what was typed into it.
  const [item, setItem] = useState(found);
  if (found && found !== item) setItem(found);
  return (
    <Screen loading={overview}>
      <Loaded of={overview} missing="Не удалось загрузить. Проверьте связь" retry="Повторить">
        {() => item && <FleetFollowUp item={item} />}
      </Loaded>
    </Screen>
  );
}
