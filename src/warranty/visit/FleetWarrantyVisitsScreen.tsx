/*
 * Shows the fleet's visits for all machines, with the loading, failure and empty texts.
 */
import { Screen } from "@/ui/Screen";
import { FleetWarrantyVisits } from "./FleetWarrantyVisits";

export const FleetWarrantyVisitsScreen = () => (
  <Screen>
    <FleetWarrantyVisits standalone />
  </Screen>
);
