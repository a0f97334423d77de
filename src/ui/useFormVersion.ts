import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { type Query, readNow } from "@/core/readNow";
import { formVersion } from "./formVersion";

export interface SeenRecord {
  version: string | undefined;
  /** What this form sends, as it is on the server. */
  sent: unknown;
}

/**
 * The version to send for a record that changes while its form is open. `isTyped`: false while the form still shows what
 * it reads. Wraps the call inside a change's `send`: `withVersion((ifMatch) => api(…, { ifMatch }))`. A form whose save
 * may be repeated after a lost answer adds `leaves`: what `sent` will be once the server has taken it. `began`: the record
 * that the form was filled from, where it does not follow each reading. After a refusal `takeIn` gives it the newer one.
 */
export function useFormVersion<T>(
  record: Query<T>,
  seenIn: (data: T) => SeenRecord,
  isTyped = true,
  began?: SeenRecord,
) {
  const queries = useQueryClient();
  const asText = ({ version, sent }: SeenRecord) => ({ version, sent: JSON.stringify(sent) ?? "" });
  const seenAs = (data: T | undefined) =>
    asText(data === undefined ? { version: undefined, sent: undefined } : seenIn(data));
  // The screen around the form reads the record; here it is only looked at.
  const { data } = useQuery({ ...record, enabled: false });
  const { version, sent } = seenAs(data);
  const [chosen] = useState(() =>
    formVersion(began ? asText(began) : { version, sent }, async () => {
      const fresh = await readNow(queries, record);
      return { ...seenAs(fresh), fresh };
    }),
  );
  useEffect(() => chosen.seen({ version, sent }, isTyped), [chosen, version, sent, isTyped]);
  return <Answer>(
    call: (version: string | undefined) => Promise<Answer>,
    leaves?: unknown,
    takeIn?: (fresh: T) => void,
  ) => {
    // A button means the record that stood there at its press, whatever has been read since.
    if (!isTyped) chosen.seen({ version, sent }, isTyped);
    return chosen.send(
      call,
      leaves === undefined ? undefined : JSON.stringify(leaves),
      takeIn && (({ fresh }) => takeIn(fresh)),
    );
  };
}
