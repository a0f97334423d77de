/*
 * Describes the reads of the acceptance screens, each as a query key with its address. The
 * descriptions are shared, so a screen, a refresh and a one-off read all meet in the same cache
 * entry.
 */
import { useQuery } from "@tanstack/react-query";
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { RequestListPage } from "@/model/requests/requestList";
import type { AcceptanceReviewList, AcceptanceReviewQueueItem } from "./reviews";

/**
 * The key doesn't start with "requests", unlike the two lists below, so refreshing by that prefix
 * misses it and it has to be named separately, as `ReturnScreen` does.
 */
export const acceptanceReviews = (requestId: string) =>
  read<AcceptanceReviewList>(
    ["acceptance-reviews", requestId],
    at("requests", requestId, "acceptance-reviews"),
  );

export const useAcceptanceReviews = (requestId: string, enabled: boolean) =>
  useQuery({ ...acceptanceReviews(requestId), enabled });

/** The engineers' answers that wait for a check. */
export const answersToReview = () =>
  read<AcceptanceReviewQueueItem[]>(
    ["requests", "acceptance-review-queue"],
    at("requests", "acceptance-review", "queue"),
  );

/**
 * `worksToAccept` sends no page number, so this is also the largest number of works it asks for.
 */
export const ACCEPTANCE_PAGE_SIZE = 20;

/** The works handed in, the oldest requests first. */
export const worksToAccept = () =>
  read<RequestListPage>(["requests", "acceptance"], at("requests"), {
    query: {
      status: "COMPLETED_BY_ENGINEER",
      sort: "createdAt",
      order: "asc",
      pageSize: ACCEPTANCE_PAGE_SIZE,
    },
  });
