import { useQueryClient } from "@tanstack/react-query";
import { type Query, readNow } from "@/core/readNow";

/** Holds back an answer until the screen shows what it has changed: before that, it would ask for it once more. */
export function useReadAfter<T>(record: Query<T>) {
  const queries = useQueryClient();
  return async <Answer>(answer: Promise<Answer>): Promise<Answer> => {
    const given = await answer;
    await readNow(queries, record).catch(() => {});
    return given;
  };
}
