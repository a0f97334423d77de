import { useEffect, useState } from "react";
import { useSession } from "@/core/session";

/** Whether the first screen stands. What it does not need begins after it. */
export function useFirstScreenShown(): boolean {
  const { ready } = useSession();
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    if (!ready) return;
    const timer = setTimeout(() => setShown(true));
    return () => clearTimeout(timer);
  }, [ready]);
  return isShown;
}
