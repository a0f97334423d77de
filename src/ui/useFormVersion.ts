import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { type Query, readNow } from "@/core/readNow";
import { formVersion } from "./formVersion";

interface SeenRecord {
  version: string | undefined;
  /** What this form sends, as it is on the server. */
  sent: unknown;
}

/**
 * The version to send for a record that changes while its form is open. `isTyped`: false while the form still shows what
 * it reads. Wraps the call inside a change's `send`: `withVersion((ifMatch) => api(…, { ifMatch }))`. A form whose save
 * may be repeated after a lost answer adds `leaves`: what `sent` will be once the server has taken it.
 */
export function useFormVersion<T>(record: Query<T>, seenIn: (data: T) => SeenRecord, isTyped = true) {
  const queries = useQueryClient();
  const seenAs = (data: T | undefined) => {
    const { version, sent } = data === undefined ? { version: undefined, sent: undefined } : seenIn(data);
    return { version, sent: JSON.stringify(sent) ?? "" };
  };
  // The screen around the form reads the record; here it is only looked at.
  const { data } = useQuery({ ...record, enabled: false });
  const { version, sent } = seenAs(data);
  const [chosen] = useState(() =>
    formVersion({ version, sent }, async () => seenAs(await readNow(queries, record))),
  );
  useEffect(() => chosen.seen({ version, sent }, isTyped), [chosen, version, sent, isTyped]);
  return <Answer>(call: (version: string | undefined) => Promise<Answer>, leaves?: unknown) =>
    chosen.send(call, leaves === undefined ? undefined : JSON.stringify(leaves));
}
