/*
 * Lists what the user has reported, from two sources. Messages still on the phone come from the
 * feedback outbox, refused ones first with their ways out, then those waiting for a connection;
 * below them stand the messages that the server knows, with their answers. The phone's part is
 * drawn outside of Loaded, so it doesn't depend on the server's list having arrived. Message draws
 * the card in all three cases, and Answered fills it for the server's items.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { useSession } from "@/core/session";
import { requestPath } from "@/model/requests/requestLinks";
import { formatDateTime } from "@/model/time/dates";
import { outboxWays } from "@/sync/refusedItem";
import { useRefused, useWaiting } from "@/sync/useOutbox";
import { WaysOut } from "@/sync/WaysOut";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import type { Palette } from "@/ui/palettes";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { Pill } from "@/ui/StatusPill";
import { radius, spacing, useTheme } from "@/ui/theme";
import { feedbackOutbox } from "./feedbackOutbox";

/** A user's message with the platform's answer. */
export interface FeedbackMessage {
  id: string;
  createdAt: string;
  message: string;
  /** Null while it is being looked at. */
  resolvedAt: string | null;
  /**
   * Not shown before resolvedAt is set. After that, null or an empty text gives way to «Разобрано
   * без комментария.»
   */
  reply: string | null;
  request: { id: string; number: string } | null;
}

/**
 * The name "feedback" also stands in the form's refresh and in the outbox's changes, so a change
 * to it belongs in all three places.
 */
const myFeedback = () => read<FeedbackMessage[]>(["feedback", "mine"], at("feedback"));

export function MyFeedbackScreen() {
  const { text } = useTheme();
  const messages = useQuery(myFeedback());
  // Outbox items carry their owner's userId, so both hooks below are told whose messages to look
  // for.
  const userId = useSession().user?.id;
  const refused = useRefused(feedbackOutbox, userId);
  const waiting = useWaiting(feedbackOutbox, userId);
  // The empty text needs both outbox lists to be bare too: with one message waiting and none from
  // the server, empty is null, and the screen doesn't claim that there are no messages.
  return (
    <Screen refresh={[messages]}>
      <PrimaryButton title="Сообщить о проблеме" onPress={() => router.push("/feedback")} />
      {refused.map((item) => (
        <Message key={item.id} at={item.queuedAt} state="Не принято" tone="crit" message={item.message}>
          <Text style={text.secondary}>{item.refusal}</Text>
          <WaysOut of={outboxWays(feedbackOutbox, [item])} />
        </Message>
      ))}
      {waiting.map(({ id, queuedAt, message }) => (
        <Message key={id} at={queuedAt} state="Ждёт связи" tone="ash" message={message} />
      ))}
      <Loaded
        of={messages}
        wait={<Spinner />}
        failed="Нет связи — список обновится, когда появится сеть."
        empty={waiting.length + refused.length === 0 ? "Сообщений о проблемах пока нет." : null}
      >
        {(known) => known.map((message) => <Answered key={message.id} of={message} />)}
      </Loaded>
    </Screen>
  );
}

function Answered({ of: { createdAt, message, resolvedAt, reply, request } }: { of: FeedbackMessage }) {
  const { colors, text } = useTheme();
  // The const assertions keep "safe" and "warn" as literal types; widened to string, they wouldn't
  // fit the tone that Message takes.
  const [state, tone] = resolvedAt
    ? (["Разобрано", "safe"] as const)
    : (["На рассмотрении", "warn"] as const);
  return (
    <Message at={createdAt} state={state} tone={tone} message={message}>
      {request && (
        <Lines belowText of={[{ text: `Заявка ${request.number}`, to: requestPath(request.id) }]} />
      )}
      {resolvedAt && (
        <View style={[styles.answer, { borderTopColor: colors.iron }]}>
          <Text style={text.caption}>Ответ · {formatDateTime(resolvedAt)}</Text>
          <Text style={text.body}>{reply || "Разобрано без комментария."}</Text>
        </View>
      )}
    </Message>
  );
}

interface MessageProps {
  at: string;
  state: string;
  tone: keyof Palette;
  message: string;
  children?: ReactNode;
}

/**
 * Taken as instant, because the plain name would hide the imported function at.
 */
function Message({ at: instant, state, tone, message, children }: MessageProps) {
  const { colors, text } = useTheme();
  return (
    <View style={[styles.card, { backgroundColor: colors.steel, borderColor: colors.iron }]}>
      <View style={styles.head}>
        <Text style={text.mono}>{formatDateTime(instant)}</Text>
        <Pill text={state} color={colors[tone]} />
      </View>
      <Text style={text.body}>{message}</Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: spacing.sm,
    padding: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  head: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    justifyContent: "space-between",
    gap: spacing.sm,
  },
  answer: { gap: spacing.xs, paddingTop: spacing.sm, borderTopWidth: StyleSheet.hairlineWidth },
});
