import { useSession } from "@/core/session";
import { Screen } from "@/ui/Screen";
import { FleetPersonalTasks } from "./FleetPersonalTasks";

/** For a fleet's mechanic, who does not see the rest of its home. */
export function FleetTasksScreen() {
  const { user } = useSession();
  return <Screen>{user?.companyMode === "FLEET_OWNER" && <FleetPersonalTasks />}</Screen>;
}
