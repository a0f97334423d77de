import { useQueryClient } from "@tanstack/react-query";
import { readNow } from "@/core/readNow";
import { fleetFieldWork } from "./queries";

/** Holds back an answer until the card shows what it has changed: before that, the card would ask for it once more. */
export function useShownAfter(requestId: string) {
  const queries = useQueryClient();
  return async <Answer>(answer: Promise<Answer>): Promise<Answer> => {
    const given = await answer;
    await readNow(queries, fleetFieldWork(requestId)).catch(() => {});
    return given;
  };
}
