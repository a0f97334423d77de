import { Screen } from "@/ui/Screen";
import { Corrections } from "./Corrections";
import { MonthTotals } from "./MonthTotals";

/** What an engineer got done, and how his acts were received. */
export function MyWorkScreen() {
  return (
    <Screen>
      <MonthTotals />
      <Corrections />
    </Screen>
  );
}
