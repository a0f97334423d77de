import { Alert } from "react-native";
import type { Question } from "./dialogType";
import { inTurn } from "./inTurn";

/** A question with two answers. Closing it without a choice answers no. */
export const ask = inTurn(
  ({ title, text, yes, no = "Отмена", destructive }: Question) =>
    new Promise<boolean>((resolve) => {
      Alert.alert(
        title,
        text,
        [
          { text: no, style: "cancel", onPress: () => resolve(false) },
          { text: yes, style: destructive ? "destructive" : "default", onPress: () => resolve(true) },
        ],
        { cancelable: true, onDismiss: () => resolve(false) },
      );
    }),
);

export const tell = inTurn(
  (title: string, text?: string, button?: string) =>
    new Promise<void>((resolve) => {
      Alert.alert(title, text, [{ text: button ?? "OK", onPress: () => resolve() }], {
        cancelable: true,
        onDismiss: () => resolve(),
      });
    }),
);
