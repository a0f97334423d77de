/*
 * Picks the start screen by the user's rights: an operator gets banners and a welcome, anyone else
 * gets StaffHome.
 */
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import { NotifyStaleBanner } from "@/shell/notifications/NotifyStaleBanner";
import { UpdateBanner } from "@/shell/update/UpdateBanner";
import { OutboxBanner } from "@/sync/OutboxBanner";
import { Screen } from "@/ui/Screen";
import { Welcome } from "./HomeHeader";
import { RefusedWork } from "./RefusedWork";
import { StaffHome } from "./StaffHome";

export function HomeScreen() {
  const { user } = useSession();
  // Without a user in the session nothing is drawn, and the code below can count on having one.
  if (!user) return null;
  return abilitiesOf(user).operator ? <OperatorStart /> : <StaffHome />;
}

function OperatorStart() {
  return (
    <Screen>
      <RefusedWork />
      <OutboxBanner />
      <NotifyStaleBanner />
      <UpdateBanner />
      <Welcome />
    </Screen>
  );
}
