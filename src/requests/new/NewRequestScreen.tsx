/*
 * Opens the new-request wizard for the signed-in user, blank or filled in from the link. The
 * prefill is fetched through a query of its own and the wizard starts once it is there.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { useSession } from "@/core/session";
import type { SessionUser } from "@/model/account/sessionUser";
import { newUuid } from "@/model/server/ids";
import { RecordScreen } from "@/ui/RecordScreen";
import { newDraft, wizardViewer } from "./newRequestRules";
import { loadPrefill, type NewRequestLink } from "./prefill";
import { Wizard } from "./Wizard";

/** Where a customer's call becomes a request. */
export function NewRequestScreen() {
  const { user } = useSession();
  return user && <Opening user={user} />;
}

function Opening({ user }: { user: SessionUser }) {
  const link = useLocalSearchParams<NewRequestLink>();
  const viewer = wizardViewer(user);
  // A fresh id for each mount keeps one opening from picking up the cached prefill of another.
  const [opening] = useState(newUuid);
  // A link with `repeat` has no initial data, so `loadPrefill` runs. A plain opening starts from a
  // blank draft that never goes stale, so nothing is fetched and it works offline.
  const isFilled = link.maintenance || link.repeat || link.intake;
  // Read once for this opening: later changes must not touch what the user has made of it.
  const prefill = useQuery({
    queryKey: ["new-request", opening],
    queryFn: () => loadPrefill(link, viewer),
    initialData: isFilled ? undefined : { draft: newDraft(viewer), typed: {} },
    staleTime: Number.POSITIVE_INFINITY,
  });
  return <RecordScreen of={prefill}>{(filled) => <Wizard prefill={filled} viewer={viewer} />}</RecordScreen>;
}
