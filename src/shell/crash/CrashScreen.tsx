/*
 * Shows what the user sees after a failed draw, with a restart and a note to the developers. A
 * crash is recorded and sent off at once, except when the server was merely unavailable.
 * Restarting draws the failed tree again, and a second failure soon after makes the next restart
 * drop the offline data first. The time of the last restart lives outside the components, because
 * a retry unmounts them.
 */
import { useEffect, useRef, useState } from "react";
import { StyleSheet, Text } from "react-native";
import { initialWindowMetrics } from "react-native-safe-area-context";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { SERVICE_UNAVAILABLE_MESSAGE } from "@/core/http";
import { clearOfflineCache } from "@/core/offlineCopy";
import { LIMITS } from "@/model/server/limits";
import { ErrorText } from "@/ui/ErrorText";
import { Field } from "@/ui/Field";
import { FormScrollView } from "@/ui/FormScrollView";
import { useKeyboardHeight } from "@/ui/keyboard";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { DarkTheme, spacing, useTheme } from "@/ui/theme";
import { crashReports, recordCrash } from "./crashReports";

interface Props {
  error: Error;
  /** Draws the failed screen again. */
  retry(): void;
}

const SOON_MS = 30_000;
/**
 * Minus infinity makes the first crash count as a first one, since the distance to it is never
 * below 30 seconds. A restart followed by a crash 10 seconds later gives 10,000, which is below
 * 30,000. The distance is taken without its sign, so a clock set far back does not look like a
 * recent restart.
 */
let restartedAt = Number.NEGATIVE_INFINITY;

/** Stands in place of the whole tree: no theme, session or query cache exists above it. */
export function CrashScreen(props: Props) {
  return (
    <DarkTheme>
      <Crash {...props} />
    </DarkTheme>
  );
}

/**
 * Apart from CrashScreen because useTheme has to be called below DarkTheme to get its colours.
 */
function Crash({ error, retry }: Props) {
  const { colors, text, tone } = useTheme();
  const keyboard = useKeyboardHeight();
  // Anything can be thrown, also a plain text.
  const unavailable = (error as { code?: unknown }).code === "SERVICE_UNAVAILABLE";
  // What the last restart brought back may be what fails: the next one begins without the data that the phone keeps.
  const [failedAgain] = useState(() => Math.abs(Date.now() - restartedAt) < SOON_MS);
  // The order matters: the cache is cleared before the tree is drawn again and could read it. The
  // time is noted after the clearing, so a slow one does not use up the 30 seconds.
  const restart = async () => {
    if (failedAgain) await clearOfflineCache();
    restartedAt = Date.now();
    retry();
  };
  // Recorded first, so that the flush already finds this report. An unavailable server is no crash
  // of the app and is left out.
  useEffect(() => {
    if (unavailable) return;
    recordCrash(error, false);
    void crashReports.flush();
  }, [error, unavailable]);
  return (
    <FormScrollView
      style={{ backgroundColor: colors.void }}
      contentContainerStyle={[styles.screen, { paddingBottom: spacing.xl + keyboard }]}
    >
      <Text role="heading" style={text.title}>
        {unavailable ? "Сервер временно недоступен" : "Сбой экрана"}
      </Text>
      <Text style={[text.body, tone.ash]}>
        {unavailable
          ? `${SERVICE_UNAVAILABLE_MESSAGE}. Фото и действия по заявкам сохранены на телефоне и уйдут сами.`
          : "Экран не открылся. Сведения о сбое отправятся разработчикам сами. Фото и действия по заявкам сохранены на телефоне."}
      </Text>
      <PrimaryButton title="Перезапустить экран" onPress={restart} />
      <CrashNote error={error} />
    </FormScrollView>
  );
}

/** Lets the user tell what he did before. The note is sent once, never queued. */
function CrashNote({ error }: { error: Error }) {
  const { text, tone } = useTheme();
  const [note, setNote] = useState("");
  const [state, setState] = useState<"idle" | "sending" | "sent" | "failed">("idle");
  // Outer spaces neither count towards the least length nor are sent.
  const message = note.trim();
  // The state comes a draw late, and two quick taps would send twice.
  const isSending = useRef(false);
  // Frees the ref on both outcomes, so that a failed note can be sent again.
  const finish = (outcome: "sent" | "failed") => {
    isSending.current = false;
    setState(outcome);
  };
  const send = () => {
    if (isSending.current) return;
    isSending.current = true;
    setState("sending");
    const form = new FormData();
    form.append("message", message);
    // The cut covers the prefix too: its 6 characters leave 194 for the error's message.
    form.append("screen", `Сбой: ${error.message}`.slice(0, 200));
    // A failure keeps the typed note in its field, because only the state changes.
    api(at("feedback"), { form }).then(
      () => finish("sent"),
      () => finish("failed"),
    );
  };
  if (state === "sent") return <Text style={[text.body, tone.safe]}>Отправлено. Спасибо.</Text>;
  return (
    <>
      <Field
        label="Что делали перед сбоем — по желанию"
        multiline
        maxLength={2000}
        placeholder="Открыл заявку, нажал «Завершить работы»"
        style={styles.note}
        value={note}
        onChangeText={setNote}
      />
      {state === "failed" && <ErrorText text="Не отправлено — нет связи или нужно войти заново." />}
      <PrimaryButton
        secondary
        title="Сообщить о проблеме"
        busy={state === "sending"}
        disabled={message.length < LIMITS.MIN_REASON_LENGTH}
        onPress={send}
      />
    </>
  );
}

/**
 * The top inset is the one measured at the app's start, or 0 where there is none, so it needs no
 * provider above this screen.
 */
const styles = StyleSheet.create({
  screen: {
    flexGrow: 1,
    justifyContent: "center",
    gap: spacing.lg,
    padding: spacing.xl,
    paddingTop: spacing.xl + (initialWindowMetrics?.insets.top ?? 0),
  },
  note: { minHeight: 100 },
});
