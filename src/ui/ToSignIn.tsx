import { useFocusEffect } from "expo-router";
import { startOver } from "./startOver";

/** Stands in for a screen without a user: every screen closes, and sign-in leads back to the request it is given. */
export function ToSignIn({ next }: { next?: string }) {
  useFocusEffect(() => startOver({ pathname: "/login", params: next ? { next } : {} }));
  return null;
}
