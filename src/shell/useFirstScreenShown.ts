import { useEffect, useState } from "react";
import { useSession } from "@/core/session";
import { whenIdle } from "@/device/idle";

/** The saved lists come from a file. A phone that waits for it has nothing to do either. */
const FILE_MS = 300;

/** Whether the first screen stands, with its content. What it does not need begins after it. */
export function useFirstScreenShown(): boolean {
  const { ready } = useSession();
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    if (!ready) return;
    let cancel = () => {};
    const timer = setTimeout(() => {
      cancel = whenIdle(() => setShown(true));
    }, FILE_MS);
    return () => {
      clearTimeout(timer);
      cancel();
    };
  }, [ready]);
  return isShown;
}
