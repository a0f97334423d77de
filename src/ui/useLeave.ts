import { router, useNavigation, useRoute } from "expo-router";
import { StackActions } from "expo-router/react-navigation";

/** Closes the screen that called it, also when a late answer finds another one on top. */
export function useLeave(): () => void {
  const navigation = useNavigation();
  const { key } = useRoute();
  return () => {
    const stack = navigation.getState();
    if (!stack?.routes.some((route) => route.key === key)) return;
    if (stack.routes[0]?.key === key) router.replace("/(tabs)");
    else navigation.dispatch({ ...StackActions.pop(), source: key, target: stack.key });
  };
}
