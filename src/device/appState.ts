import { AppState } from "react-native";

/** Calls back each time the app comes to the front; gives the function that ends it. */
export function onActive(listener: () => void): () => void {
  const subscription = AppState.addEventListener("change", (state) => {
    if (state === "active") listener();
  });
  return () => subscription.remove();
}

/** Tells whether the app is in front, now and at each change. */
export function onFocusChange(listener: (inFront: boolean) => void): () => void {
  const subscription = AppState.addEventListener("change", (state) => listener(state === "active"));
  return () => subscription.remove();
}
