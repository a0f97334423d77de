/*
 * Takes a handover's id from the route, loads the record and gives it to HandoverCard as both item
 * and detail, which makes the card show its full form.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { HandoverCard } from "./HandoverCard";
import { handoverDetail } from "./handoverQueries";

/** One handover, what came with it and what has changed since. */
export function HandoverScreen() {
  const { id } = useLocalSearchParams<{ id?: string }>();
  // Without an id nothing is asked for; the query has a component of its own because hooks can't
  // be called conditionally.
  return <Screen>{id && <FleetHandoverDetails id={id} />}</Screen>;
}

function FleetHandoverDetails({ id }: { id: string }) {
  const handover = useQuery(handoverDetail(id));
  return (
    <Loaded
      of={handover}
      title={handover.data?.branchName ?? "Передача смены"}
      wait="Загрузка…"
      failed={({ message }) => message}
    >
      {(detail) => <HandoverCard item={detail} detail={detail} />}
    </Loaded>
  );
}
