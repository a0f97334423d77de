/*
 * Lets a user describe a problem with the app, attach a screenshot and send both. The text lives
 * in useForm and the picked photo in this component's own state; they meet when the body is built.
 * That body goes to sendFeedback, whose outcome picks the alert that is shown before the screen is
 * left. A message that is still too short gives a null body, and the hint under the field tells
 * how many characters are missing.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text } from "react-native";
import { useSession } from "@/core/session";
import { tell } from "@/device/dialogs";
import { LocalImage } from "@/media/LocalImage";
import { type PickedPhoto, pickFromLibrary } from "@/media/takePhoto";
import { useNewPhoto } from "@/media/useNewPhoto";
import { LIMITS } from "@/model/server/limits";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { radius, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import type { Feedback } from "./feedbackOutbox";
import { type FeedbackOutcome, sendFeedback } from "./sendFeedback";

const TOLD: Record<FeedbackOutcome, readonly [title: string, text: string]> = {
  sent: ["Сообщение отправлено", "Ответ придёт уведомлением."],
  kept: ["Нет связи", "Сообщение сохранено на телефоне и уйдёт само, когда появится сеть."],
};

/**
 * Blanks at either end don't count, as the body carries the trimmed text too. If the minimum were
 * 10, " abc " would leave 7; zero or less means long enough.
 */
const missing = (message: string) => LIMITS.MIN_REASON_LENGTH - message.trim().length;

/** Tells the platform of a problem with the app. */
export function FeedbackScreen() {
  const { text } = useTheme();
  const userId = useSession().user?.id;
  const leave = useLeave();
  // Both may be absent: the body then carries a null requestId and «Профиль» as the place.
  const { requestId, place } = useLocalSearchParams<{ requestId?: string; place?: string }>();
  const form = useForm({ message: "" });
  const [screenshot, setScreenshot] = useState<PickedPhoto | null>(null);
  const send = useChange({
    // The key goes along as the idempotency key, and into the outbox if the message is kept, so
    // both attempts carry the same one. Without a userId nothing can be kept, and a lost
    // connection counts as a failure.
    send: (feedback: Feedback, { key }) => sendFeedback(feedback, userId, key),
    taken: "onPhone",
    refresh: [["feedback"]],
    refused: ["Не отправлено", "Повторите позже."],
    done: async (outcome) => {
      // Awaited, so that leave() doesn't take the screen away while the alert is being read.
      await tell(...TOLD[outcome]);
      leave();
    },
  });
  // Sent or kept it must not go again while its alert is open.
  const change = { ...send, busy: send.busy || send.ok };
  return (
    <FormScreen
      of={form}
      body={({ message }) =>
        missing(message) > 0
          ? null
          : {
              message: message.trim(),
              requestId: requestId ?? null,
              screen: place ?? "Профиль",
              screenshotUri: screenshot?.uri ?? null,
              mimeType: screenshot?.mimeType ?? null,
            }
      }
      change={change}
      save="Отправить"
      cancel={leave}
    >
      <FormField
        of={form}
        name="message"
        label="Что случилось"
        placeholder="Что делали, что ожидали, что получилось"
        hint={({ message }) => (missing(message) > 0 ? `Ещё ${missing(message)} символов` : undefined)}
        multiline
        maxLength={2000}
        style={styles.message}
      />
      <Group>
        <Text style={text.caption}>Снимок экрана, необязательно — из галереи</Text>
        <Screenshot of={screenshot} change={setScreenshot} />
      </Group>
      <Text style={text.secondary}>
        Вместе с сообщением уйдут {requestId ? "эта заявка, " : ""}версия приложения, ваша организация и
        последние ошибки сервера по вашим действиям. Нет связи — сообщение сохранится на телефоне и уйдёт
        само.
      </Text>
    </FormScreen>
  );
}

interface ScreenshotProps {
  of: PickedPhoto | null;
  change(picked: PickedPhoto | null): void;
}

function Screenshot({ of: screenshot, change }: ScreenshotProps) {
  const pick = useNewPhoto(change);
  if (!screenshot)
    return <Lines of={[{ text: "+ Выбрать снимок экрана", press: () => pick.run(pickFromLibrary) }]} />;
  // Removing the screenshot clears only the parent's state; the picked file itself is not deleted
  // here.
  return (
    <>
      <LocalImage uri={screenshot.uri} style={styles.screenshot} accessibilityLabel="Снимок экрана" />
      <Lines of={[{ text: "Убрать снимок", tone: "crit", press: () => change(null) }]} />
    </>
  );
}

const styles = StyleSheet.create({
  message: { minHeight: 130 },
  screenshot: { width: 72, height: 128, borderRadius: radius.md },
});
