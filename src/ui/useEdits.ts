import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { type Query, readNow } from "@/core/readNow";
import { edits, type Together } from "./edits";

interface Edited<T, Body> {
  record: Query<T>;
  /** What the form would send if nobody touched it; nothing for a new record. */
  shown: Body | null | undefined;
  /** The same of the record as it is read at the press. */
  bodyIn(record: T): Body | null | undefined;
  /** Fields that count as one. */
  together?: Together<Body>;
}

/**
 * For a form whose record has no version. `changed` gives the form's body to `useChange`: only what its user has changed,
 * so `taken` compares no more. `send` completes it from the record as it is now: `send(changes, (body) => api(…))`. The
 * call names its `user`, for the reading comes first.
 */
export function useEdits<T, Body extends object>({ record, shown, bodyIn, together }: Edited<T, Body>) {
  const queries = useQueryClient();
  const [own] = useState(() => edits<Body>(together));
  return {
    changed: (body: Body | null | undefined) => body && own.changed(body, shown),
    send: <Answer>(changes: Partial<Body>, call: (body: Body) => Promise<Answer>) =>
      own.send(changes, shown, async () => bodyIn(await readNow(queries, record)), call),
  };
}
