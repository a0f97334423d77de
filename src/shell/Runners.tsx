import { useEffect, useState } from "react";
import { useSession } from "@/core/session";
import { feedbackOutbox } from "@/sync/feedbackOutbox";
import { useOutboxSender } from "@/sync/useOutbox";
import { CrashReporter } from "./crash/CrashReporter";

/** What keeps working for as long as the app runs, and draws nothing. The first screen comes first. */
export function Runners() {
  const { ready } = useSession();
  const [mayStart, setMayStart] = useState(false);
  useEffect(() => {
    if (!ready) return;
    const timer = setTimeout(() => setMayStart(true));
    return () => clearTimeout(timer);
  }, [ready]);
  if (!mayStart) return null;
  return (
    <>
      <CrashReporter />
      <FeedbackSender />
    </>
  );
}

function FeedbackSender() {
  useOutboxSender(feedbackOutbox, 60_000);
  return null;
}
