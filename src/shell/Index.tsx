import { Redirect } from "expo-router";
import { useSession } from "@/core/session";
import { Spinner } from "@/ui/Spinner";

/** The first screen: waits for the session and leads on. */
export function Index() {
  const { user, ready } = useSession();
  return ready ? <Redirect href={user ? "/(tabs)" : "/login"} /> : <Spinner />;
}
