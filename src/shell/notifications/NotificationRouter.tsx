/*
 * Subscribes once to arriving notifications, push messages and taps, and renders nothing. An
 * arrival marks the cached queries of the touched families as stale; a tap does so too, then
 * carries out its button and usually opens the screen it concerns. Accepting goes through the
 * action queue rather than straight to the server. A tap that started the app is taken separately,
 * after the subscriptions are made.
 */
import { useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { useEffect, useEffectEvent } from "react";
import { watchRustorePush } from "@/core/push";
import { useSession } from "@/core/session";
import { openLink } from "@/device/links";
import { onNotification, onNotificationTap, takeOpeningTap } from "@/device/notifications";
import type { NotificationTap } from "@/device/notificationType";
import { ACCEPT_ACTION, CALL_ACTION, REASSIGN_ACTION } from "@/model/notifications/notifications";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { useActionQueue } from "@/requests/actionProvider";
import { newStep } from "@/sync/queuedAction";
import { keepStep } from "@/sync/queueRules";
import { notificationTarget } from "./notificationTarget";
import { openTarget } from "./openTarget";
import { watchSeen } from "./watchSeen";

/** What a notification may tell news of. */
const TOUCHED = ["requests", "exchange", "approvals", "act-revisions", "acceptance-reviews", "stock"];

/** Carries out what the user does with notifications, and refreshes the screens when one arrives. */
export function NotificationRouter() {
  const queries = useQueryClient();
  const steps = useActionQueue();
  const userId = useSession().user?.id;

  // Being effect events, this and the two handlers below see the current user and queue, although
  // the effect that subscribes them runs only on mount. A key of one family matches all queries
  // whose keys begin with it.
  const refresh = useEffectEvent(() => {
    for (const family of TOUCHED) void queries.invalidateQueries({ queryKey: [family] });
  });

  // Data that leads nowhere is passed over silently.
  const open = useEffectEvent((data: unknown) => {
    const target = notificationTarget(data);
    if (target) openTarget(queries, target);
  });

  // Reassigning returns early, as it has a screen of its own. Accepting and calling go on to open
  // the target, and so does an accept without a signed-in user, which queues nothing.
  const act = useEffectEvent(({ button, data }: NotificationTap) => {
    refresh();
    const { requestId, requestNumber, phone } = textsOf(data);
    if (button === REASSIGN_ACTION && requestId) return router.push(requestScreenPath(requestId, "assign"));
    if (button === ACCEPT_ACTION && userId !== undefined && requestId) {
      // The same step may wait already.
      keepStep(
        steps,
        newStep("ACCEPT", userId, { id: requestId, number: requestNumber ?? "по уведомлению" }),
      );
    }
    if (button === CALL_ACTION && phone) openLink(`tel:${phone}`).catch(() => {});
    open(data);
  });

  useEffect(() => {
    const ends = [
      watchSeen(),
      onNotification(() => refresh()),
      watchRustorePush(() => refresh()),
      onNotificationTap((tap) => act(tap)),
    ];
    // Whoever opens the app by a button sees first what it is about.
    const opening = takeOpeningTap();
    // This goes to open and not to act, so a start by the accept button queues no step and one by
    // the call button dials nothing.
    if (opening) open(opening.data);
    return () => {
      for (const end of ends) end();
    };
  }, []);
  return null;
}

type Texts = Partial<Record<"requestId" | "requestNumber" | "phone", string>>;

/**
 * Keeps only non-empty strings, and null or undefined data gives an empty object: { requestId:
 * "7", phone: "" } leaves just requestId. The callers can therefore test for presence alone.
 */
function textsOf(data: unknown): Texts {
  const entries = Object.entries(data ?? {}).filter(([, value]) => typeof value === "string" && value);
  return Object.fromEntries(entries);
}
