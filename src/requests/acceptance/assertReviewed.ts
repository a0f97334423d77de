import type { QueryClient } from "@tanstack/react-query";
import { ApiError } from "@/core/errors";
import { readNow } from "@/core/readNow";
import { acceptanceReviews } from "./queries";
import { pendingVisitRemarks } from "./reviewRules";

// Both count as refusals: nothing has been sent that might have arrived.
export const NOT_REVIEWED = new ApiError(409, { code: "NOT_REVIEWED", message: "Ответ ждёт проверки" });
const UNREAD = new ApiError(409, {
  code: "REMARKS_UNREAD",
  message: "Не удалось загрузить замечания к акту. Проверьте связь",
});

/** Fails while something about the request's visits is still open: its act can't be signed before. */
export async function assertReviewed(queries: QueryClient, requestId: string): Promise<void> {
  const reviews = await readNow(queries, acceptanceReviews(requestId)).catch(() => {
    throw UNREAD;
  });
  if (pendingVisitRemarks(reviews).length > 0) throw NOT_REVIEWED;
}
