import { type QueryClient, queryOptions } from "@tanstack/react-query";
import { documentFile, readJson, writeText } from "@/device/files";

const fileOf = (userId: string, requestId: string) => documentFile(`checklist-${userId}-${requestId}.json`);

/** The steps that a user has ticked on a request, in that order. They are his own notes and stay on the phone. */
export async function loadChecklistMarks(userId: string, requestId: string): Promise<string[]> {
  const stored = await readJson(fileOf(userId, requestId));
  return Array.isArray(stored) ? stored.filter((mark) => typeof mark === "string") : [];
}

export function saveChecklistMarks(
  userId: string,
  requestId: string,
  marks: readonly string[],
): Promise<void> {
  return writeText(fileOf(userId, requestId), JSON.stringify(marks));
}

export const checklistMarks = (userId: string, requestId: string) =>
  queryOptions({
    queryKey: ["checklist", userId, requestId],
    queryFn: () => loadChecklistMarks(userId, requestId),
    staleTime: Number.POSITIVE_INFINITY,
  });

/** Ticks a step, or takes its tick away. */
export async function toggleMark(
  queries: QueryClient,
  userId: string,
  requestId: string,
  step: string,
): Promise<void> {
  const query = checklistMarks(userId, requestId);
  // A tap that comes before the file was read must not replace what it holds.
  await queries.ensureQueryData(query);
  const marks = queries.setQueryData(query.queryKey, (now = []) =>
    now.includes(step) ? now.filter((mark) => mark !== step) : [...now, step],
  );
  await saveChecklistMarks(userId, requestId, marks ?? []).catch(() => {});
}
