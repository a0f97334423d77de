import { useEffect } from "react";
import { useSession } from "@/core/session";
import { startOver } from "./startOver";

/** Closes every open screen when they belong to another account or branch than the user's present one. */
export function AccountReset() {
  const { accountEpoch } = useSession();
  useEffect(() => {
    if (accountEpoch > 0) startOver("/(tabs)");
  }, [accountEpoch]);
  return null;
}
