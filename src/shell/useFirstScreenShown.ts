import { useEffect, useState } from "react";
import { useSession } from "@/core/session";
import { whenIdle } from "@/device/idle";

/** Whether the first screen stands, with its content. What it does not need begins after it. */
export function useFirstScreenShown(): boolean {
  const { ready } = useSession();
  const [isShown, setShown] = useState(false);
  useEffect(() => (ready ? whenIdle(() => setShown(true)) : undefined), [ready]);
  return isShown;
}
