import { Alert, type AlertButton } from "react-native";
import { type Question, SECOND_TAP_MS } from "./dialogType";
import { inOrder } from "./inOrder";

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

/** Dialogs wait for each other: a second system dialog would silently close the first. */
const inDialogs = inOrder();

/** A question with two answers. Closing it without a choice answers no. */
export const ask = ({ title, text, yes, no = "Отмена", destructive }: Question): Promise<boolean> =>
  inDialogs(() =>
    show(title, text, [
      { text: no, style: "cancel", value: false },
      { text: yes, style: destructive ? "destructive" : "default", value: true },
    ]),
  );

export const tell = (title: string, text?: string, button?: string): Promise<void> =>
  inDialogs(async () => {
    await show(title, text, [{ text: button ?? "OK", value: true }]);
  });
