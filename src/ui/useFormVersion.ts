import { useEffect, useState } from "react";
import { formVersion } from "./formVersion";

/**
 * The version to send for a record that changes while its form is open. `sent`: what this form sends, as it is on the
 * server. `isTyped`: false while the form still shows what it reads. Wraps the call inside a change's `send`:
 * `withVersion((ifMatch) => api(…, { ifMatch }))`.
 */
export function useFormVersion(version: string | undefined, sent: readonly unknown[], isTyped = true) {
  const sentText = JSON.stringify(sent);
  const [chosen] = useState(() => formVersion({ version, sent: sentText }));
  useEffect(() => chosen.seen({ version, sent: sentText }, isTyped), [chosen, version, sentText, isTyped]);
  return chosen.send;
}
