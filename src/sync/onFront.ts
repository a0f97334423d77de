import { formRest } from "@/core/formRest";
import { onActive } from "@/device/appState";

/** Calls a queue each time the app comes to the front, where all may go at once. Gives the function that ends it. */
export const onFront = (send: () => void) =>
  onActive(() => {
    formRest.end();
    send();
  });
