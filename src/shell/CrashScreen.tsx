/*
 * Shows a crash or an unavailable server in place of the app, with a button to draw the failed
 * screen again and an optional note to support. The wording depends on the error's code, while the
 * note form below keeps its own state and posts straight to the feedback endpoint. Colours and
 * text styles are fixed when the module loads, since no theme can be read here.
 */
import { useRef, useState } from "react";
import { ActivityIndicator, ScrollView, StyleSheet, Text, TextInput } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { SERVICE_UNAVAILABLE_MESSAGE } from "@/core/http";
import { LIMITS } from "@/model/server/limits";
import { palettes } from "@/ui/palettes";
import { Tap } from "@/ui/Tap";
import { inputStyle, makeText, radius, spacing, TAP_SIZE } from "@/ui/theme";

// This screen stands in place of the whole tree: no theme, session or query cache exists above it.
const colors = palettes.dark;
const text = makeText(colors);

interface Props {
  error: Error;
  /** Draws the failed screen again. */
  retry(): void;
}

export function CrashScreen({ error, retry }: Props) {
  // A plain `Error` has no `code`, so its presence is tested first. Any other code, or none, gets
  // the general crash wording.
  const unavailable = "code" in error && error.code === "SERVICE_UNAVAILABLE";
  return (
    <ScrollView
      style={{ backgroundColor: colors.void }}
      contentContainerStyle={styles.screen}
      keyboardShouldPersistTaps="handled"
    >
      <Text role="heading" style={text.title}>
        {unavailable ? "Сервер временно недоступен" : "Сбой экрана"}
      </Text>
      <Text style={[text.body, { color: colors.ash }]}>
        {unavailable
          ? `${SERVICE_UNAVAILABLE_MESSAGE}. Фото и действия по заявкам сохранены на телефоне и уйдут сами.`
          : "Экран не открылся. Фото и действия по заявкам сохранены на телефоне."}
      </Text>
      <Tap role="button" onPress={retry} style={[styles.button, { backgroundColor: colors.blaze }]}>
        <Text style={[text.button, { color: colors.ink }]}>Перезапустить экран</Text>
      </Tap>
      <CrashNote error={error} />
    </ScrollView>
  );
}

/** Lets the user tell what he did before. The note is sent once, never queued. */
function CrashNote({ error }: { error: Error }) {
  const [note, setNote] = useState("");
  // Moves from idle to sending, then to sent or failed. "Sent" replaces the form with thanks,
  // while "failed" keeps the typed note and lets the user press again.
  const [state, setState] = useState<"idle" | "sending" | "sent" | "failed">("idle");
  const message = note.trim();
  // The length is taken after trimming, so spaces alone never enable the button. While a note is
  // on its way the button stays disabled too.
  const disabled = message.length < LIMITS.MIN_REASON_LENGTH || state === "sending";
  // The state comes a draw late, and two quick taps would send twice.
  const isSending = useRef(false);
  // Both outcomes pass through here so that the lock is released either way. If a failure left it
  // set, the button would look ready but `send` would return at once.
  const finish = (outcome: "sent" | "failed") => {
    isSending.current = false;
    setState(outcome);
  };
  const send = () => {
    // The ref changes at once, whereas `state` in this closure still holds the value of the last
    // draw. It must be set before the request starts.
    if (isSending.current) return;
    isSending.current = true;
    setState("sending");
    const form = new FormData();
    form.append("message", message);
    // The cut applies to the whole string, prefix included: "Сбой: " takes 6 characters, which
    // leaves 194 for the error's message.
    form.append("screen", `Сбой: ${error.message}`.slice(0, 200));
    // The second handler turns a rejection into the failed state, so the promise never rejects
    // unhandled from this screen, which has nothing above it to show the error.
    api(at("feedback"), { form }).then(
      () => finish("sent"),
      () => finish("failed"),
    );
  };
  return (
    <>
      <Text style={[text.caption, styles.caption]}>Что делали перед сбоем — по желанию</Text>
      {state === "sent" ? (
        <Text style={[text.body, { color: colors.safe }]}>Отправлено. Спасибо.</Text>
      ) : (
        <>
          <TextInput
            multiline
            maxLength={2000}
            accessibilityLabel="Что делали перед сбоем"
            placeholder="Открыл заявку, нажал «Завершить работы»"
            placeholderTextColor={colors.placeholder}
            style={[inputStyle(colors), styles.note]}
            value={note}
            onChangeText={setNote}
          />
          {state === "failed" && (
            <Text role="alert" style={[text.secondary, { color: colors.crit }]}>
              Не отправлено — нет связи или нужно войти заново.
            </Text>
          )}
          <Tap
            role="button"
            aria-disabled={disabled}
            disabled={disabled}
            onPress={send}
            style={[styles.button, styles.outlined, disabled && styles.dimmed]}
          >
            {state === "sending" ? (
              <ActivityIndicator color={colors.paper} />
            ) : (
              <Text style={[text.button, { color: colors.paper }]}>Сообщить о проблеме</Text>
            )}
          </Tap>
        </>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  screen: { flexGrow: 1, justifyContent: "center", padding: spacing.xl, gap: spacing.md },
  button: {
    minHeight: TAP_SIZE,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radius.md,
    paddingHorizontal: spacing.lg,
  },
  outlined: { borderWidth: 1, borderColor: colors.plate },
  dimmed: { opacity: 0.5 },
  caption: { marginTop: spacing.lg, fontSize: 14, color: colors.ash },
  note: { minHeight: 100, paddingVertical: spacing.md, verticalAlign: "top" },
});
