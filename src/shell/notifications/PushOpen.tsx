/*
 * Turns the route's parameters into a target path and waits until the session is ready. A
 * signed-in user is taken there; anyone else goes to sign-in, with the target handed on as the
 * next step.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useEffect } from "react";
import { useSession } from "@/core/session";
import { requestTarget } from "@/model/requests/requestLinks";
import { Spinner } from "@/ui/Spinner";
import { ToSignIn } from "@/ui/ToSignIn";
import { notificationTarget } from "./notificationTarget";
import { openTarget } from "./openTarget";

/** Opens what a push message is about; its fields are the parameters. */
export function PushOpen() {
  const { user, ready } = useSession();
  const target = notificationTarget(useLocalSearchParams());
  if (!ready) return <Spinner />;
  // Parameters that lead nowhere end on the home tabs.
  if (user) return <Opening target={target ?? "/(tabs)"} />;
  return <ToSignIn next={requestTarget(target ?? undefined)} />;
}

function Opening({ target }: { target: string }) {
  const queries = useQueryClient();
  // Navigation is a side effect, so it waits until after the render.
  useEffect(() => openTarget(queries, target, "replace"), [queries, target]);
  return null;
}
