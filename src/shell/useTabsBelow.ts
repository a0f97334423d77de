import { useNavigation, useRoute } from "expo-router";
import { CommonActions } from "expo-router/react-navigation";
import { useEffect, useRef } from "react";
import { useSession } from "@/core/session";

/** Puts the tabs below a page that a link has opened, so that the way back leads to them and not out of the app. */
export function useTabsBelow(isPage: boolean): void {
  const navigation = useNavigation();
  const { key } = useRoute();
  const { user, ready } = useSession();
  const mayGoHome = isPage && !!user && !user.mustChangePassword;
  const isDecided = useRef(false);
  useEffect(() => {
    // Whoever gets in by this page is led home by it, and would find a second one there.
    if (!ready || isDecided.current) return;
    isDecided.current = true;
    const stack = navigation.getState();
    if (!mayGoHome || stack?.routes[0]?.key !== key) return;
    const routes = [{ name: "(tabs)" }, ...stack.routes];
    navigation.dispatch(CommonActions.reset({ ...stack, routes, index: stack.index + 1 } as never));
  }, [navigation, key, mayGoHome, ready]);
}
