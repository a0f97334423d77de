import { AppState } from "react-native";

/** Tells at each change whether the app is in front; gives the function that ends it. */
export function onFocusChange(listener: (inFront: boolean) => void): () => void {
  const subscription = AppState.addEventListener("change", (state) => listener(state === "active"));
  return () => subscription.remove();
}

/** Calls back each time the app comes to the front. */
export function onActive(listener: () => void): () => void {
  return onFocusChange((inFront) => {
    if (inFront) listener();
  });
}
