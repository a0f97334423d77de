/*
 * Binds a component to the cached marks of one request: the query supplies them, and a tap goes to
 * toggleMark, which changes that cache entry and then the file.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { checklistMarks, toggleMark } from "./checklistMarks";

/** A user's marks on a request; none without a user. */
export function useChecklistMarks(userId: string | null | undefined, requestId: string) {
  const queries = useQueryClient();
  const { data: done = [] } = useQuery({
    ...checklistMarks(userId ?? "", requestId),
    enabled: Boolean(userId),
  });
  const toggle = (step: string) => {
    if (userId) toggleMark(queries, userId, requestId, step);
  };
  return { done, toggle };
}
