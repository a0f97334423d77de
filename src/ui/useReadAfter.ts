import { useQueryClient } from "@tanstack/react-query";
import { inTime } from "@/core/http";
import { type Query, readNow } from "@/core/readNow";
import { LOOK_MS } from "./oneDeed";

/** Holds back an answer until the screen shows what it has changed: before that, it would ask for it once more. */
export function useReadAfter<T>(record: Query<T>) {
  const queries = useQueryClient();
  return async <Answer>(answer: Promise<Answer>): Promise<Answer> => {
    const given = await answer;
    // On a dead line nobody waits for the reading: the deed itself is done.
    await inTime(LOOK_MS, readNow(queries, record)).catch(() => {});
    return given;
  };
}
