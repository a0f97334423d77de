import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useCan, useSession } from "@/core/session";
import { preferredRequests, savedViews } from "./queries";

/** The view that the user has pinned for his home, with what it finds. `active`: it stands there now. */
export function usePreferredView() {
  const { user } = useSession();
  const can = useCan();
  const [wanted, setWanted] = useState(true);
  const viewer = user ?? { id: "" };
  const { data: view } = useQuery({
    ...savedViews(viewer.id),
    enabled: can("request:list"),
    select: (views) => views.find(({ isDefault }) => isDefault) ?? null,
  });
  const active = !!view && wanted;
  const found = useQuery({ ...preferredRequests(view ?? undefined, viewer), enabled: active });
  return { view, active, found, toggle: () => setWanted(!wanted) };
}
export type PreferredView = ReturnType<typeof usePreferredView>;
