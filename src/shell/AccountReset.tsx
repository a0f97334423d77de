import { useEffect, useState } from "react";
import { useSession } from "@/core/session";
import { startOver } from "@/ui/startOver";

/** Closes every open screen when they belong to another account or branch than the user's present one. */
export function AccountReset() {
  const { accountEpoch } = useSession();
  // What changed before the first draw had no screen open yet: a link that opened the app still leads to its screen.
  const [first] = useState(accountEpoch);
  useEffect(() => {
    if (accountEpoch > first) startOver("/(tabs)");
  }, [accountEpoch, first]);
  return null;
}
