import { type QueryKey, queryOptions } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { SavedRequestView } from "@/model/requests/savedViews";
import { LIMITS } from "@/model/server/limits";
import { requestPage } from "../requestPage";

interface Viewer {
  id: string;
  companyTimeZone?: string;
}

export const savedViews = (userId: string) =>
  read<SavedRequestView[]>(["request-saved-views", userId], at("requests", "saved-views"));

type MaybeView = SavedRequestView | undefined;

/** A page of what a view finds; nothing when its filters no longer work. */
const found = (queryKey: QueryKey, view: MaybeView, user: Viewer, page: object) =>
  queryOptions({
    queryKey: ["requests", ...queryKey],
    enabled: !!view,
    queryFn: async () => {
      // The rules of filters bring the record formats with them, which the app's start does without.
      const { requestViewFilters } = await import("@/model/requests/savedViewRules");
      const filters = requestViewFilters(view?.query ?? "", user.companyTimeZone);
      if (!filters.success) return null;
      return requestPage(await api(at("requests"), { query: { ...filters.data, ...page } }));
    },
  });

export const viewPage = (view: MaybeView, user: Viewer, page: number) =>
  found(["saved-view", user.id, view?.query, page], view, user, { page, pageSize: LIMITS.DEFAULT_PAGE_SIZE });

/** All that the home shows of the view it starts with. */
export const preferredRequests = (view: MaybeView, user: Viewer) =>
  found(["preferred", user.id, view?.query, user.companyTimeZone], view, user, {
    pageSize: LIMITS.MAX_PAGE_SIZE,
  });
