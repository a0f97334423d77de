/*
 * Takes a request id or a machine id from the route, shows the step history for it and adds a
 * button that opens that request or machine.
 */
import { router, useLocalSearchParams } from "expo-router";
import { requestPath } from "@/model/requests/requestLinks";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { FleetTaskHistory } from "./FleetTaskHistory";

/** The same history on a screen of its own. */
export function FleetTaskHistoryScreen() {
  const { requestId, equipmentId } = useLocalSearchParams<{ requestId?: string; equipmentId?: string }>();
  // The request wins when the route carries both ids, and an empty id counts as none.
  if (requestId) {
    return (
      <Screen>
        <FleetTaskHistory target={{ requestId }} />
        <PrimaryButton secondary title="Открыть заявку" onPress={() => router.push(requestPath(requestId))} />
      </Screen>
    );
  }
  // With neither id there is no target to ask the history for.
  if (!equipmentId) return null;
  return (
    <Screen>
      <FleetTaskHistory target={{ equipmentId }} />
      <PrimaryButton
        secondary
        title="Открыть карточку машины"
        onPress={() => router.push(`/equipment/${equipmentId}`)}
      />
    </Screen>
  );
}
