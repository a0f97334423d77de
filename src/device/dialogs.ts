import { Alert, type AlertButton } from "react-native";
import type { Question } from "./dialogType";
import { inTurn, SECOND_TAP_MS } from "./inTurn";

type Answer = Pick<AlertButton, "text" | "style"> & { value: boolean };

const show = (title: string, text: string | undefined, answers: Answer[]): Promise<boolean> =>
  new Promise((resolve) => {
    const openedAt = performance.now();
    const answer = (value: boolean) =>
      resolve(performance.now() - openedAt < SECOND_TAP_MS ? show(title, text, answers) : value);
    Alert.alert(
      title,
      text,
      answers.map(({ value, ...button }) => ({ ...button, onPress: () => answer(value) })),
      { cancelable: true, onDismiss: () => answer(false) },
    );
  });

/** A question with two answers. Closing it without a choice answers no. */
export const ask = inTurn(({ title, text, yes, no = "Отмена", destructive }: Question) =>
  show(title, text, [
    { text: no, style: "cancel", value: false },
    { text: yes, style: destructive ? "destructive" : "default", value: true },
  ]),
);

export const tell = inTurn(async (title: string, text?: string, button?: string) => {
  await show(title, text, [{ text: button ?? "OK", value: true }]);
});
