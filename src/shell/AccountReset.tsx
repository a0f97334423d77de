import { router } from "expo-router";
import { useEffect } from "react";
import { useSession } from "@/core/session";

/** Closes every open screen when they belong to another account or branch than the user's present one. */
export function AccountReset() {
  const { accountEpoch } = useSession();
  useEffect(() => {
    if (accountEpoch === 0) return;
    if (router.canDismiss()) router.dismissAll();
    router.replace("/(tabs)");
  }, [accountEpoch]);
  return null;
}
