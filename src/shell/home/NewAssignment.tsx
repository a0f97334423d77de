/*
 * Draws a newly assigned request as a card and sends its acceptance. NewAssignment owns the
 * sending: it posts through sendStep with a check built from an ACCEPT step, reports success to
 * stepTaken, and hands such a step to the queue when the failure is a temporary one. Incoming
 * holds no state of its own; it draws the card and passes presses back through its callbacks.
 * Without a user the post still goes out, but with no check, and nothing is recorded or queued
 * afterwards.
 */
import { useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { workApi } from "@/core/api";
import { at } from "@/core/at";
import { ApiError, isTemporaryError } from "@/core/errors";
import { useSession } from "@/core/session";
import { tell } from "@/device/dialogs";
import { fleetFieldWork } from "@/fleet/fieldWork/queries";
import { requestPath } from "@/model/requests/requestLinks";
import type { RequestListItem } from "@/model/requests/requestList";
import { dots, unbroken } from "@/model/text/texts";
import { useActionQueue } from "@/requests/actionProvider";
import { keepForLater } from "@/requests/keepForLater";
import { activeRequests } from "@/requests/queries";
import { sendStep, useIsStepSent } from "@/requests/steps/takeStep";
import { stepTaken } from "@/requests/stepTaken";
import { newStep } from "@/sync/queuedAction";
import { stepCheck } from "@/sync/stepCheck";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { raiseShield } from "@/ui/shield";
import { Tap } from "@/ui/Tap";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";

/** An assignment that the engineer may accept right here, also without a network. */
export function NewAssignment({ item }: { item: RequestListItem }) {
  const { user } = useSession();
  const queries = useQueryClient();
  const queue = useActionQueue();
  const accept = useChange<void, unknown>({
    send: () => {
      const check = user ? stepCheck(workApi, newStep("ACCEPT", user.id, item)) : undefined;
      const path = at("requests", item.id, "accept");
      return sendStep(queries, item.id, () => workApi(path, { method: "POST", check }));
    },
    // Without an answer it goes into the queue at once, which finds out by itself.
    taken: "onPhone",
    refresh: [["requests"], fleetFieldWork(item.id).queryKey],
    // The shield goes up first, so that it already stands when whatever stepTaken changes reaches
    // the screen and the cards move.
    done: () => {
      nextSlidesUp();
      if (user) stepTaken(newStep("ACCEPT", user.id, item), { queue, queries });
    },
    refused: (failure) => {
      // This reads the cached list and starts no request. With nothing cached the result is
      // undefined, isListed is then falsy too, and the failure is told instead of queued.
      const listed = queries.getQueryData(activeRequests(false).queryKey)?.items;
      const isListed = listed?.some(({ id }) => id === item.id);
      // Three things must hold before the step is queued: there is a user to queue it for, the
      // request still stands in the cached active list, and the failure counts as temporary. A
      // lasting refusal, or a request that has left the list, ends in the dialog.
      if (user && isListed && isTemporaryError(failure)) {
        nextSlidesUp();
        void keepForLater(queue, newStep("ACCEPT", user.id, item));
      } else {
        // An ApiError brings a message that can be shown as it is; any other failure gets the
        // general advice to check the connection.
        void tell(
          "Не принята",
          failure instanceof ApiError ? failure.message : "Проверьте связь и повторите",
        );
      }
    },
  });
  // Either source is enough to block the button: the first is looked up by the request's id, the
  // second is this card's own change.
  const isBeingSent = useIsStepSent(item.id) || accept.busy;
  return (
    <Incoming
      item={item}
      busy={isBeingSent}
      onAccept={accept.run}
      onOpen={() => router.push(requestPath(item.id))}
    />
  );
}

/** The next assignment comes to stand under a finger that is still pressing for this one. */
const nextSlidesUp = raiseShield;

interface Props {
  item: RequestListItem;
  busy: boolean;
  onAccept(): void;
  onOpen(): void;
}

/**
 * The Tap ends above the buttons, so pressing "Принять" does not open the request as well.
 * Pressing the card's text and pressing "Подробнее" lead to the same onOpen.
 */
export function Incoming({ item, busy, onAccept, onOpen }: Props) {
  const { colors, text } = useTheme();
  const { number, title, equipment, site } = item;
  return (
    <View style={[styles.card, { borderColor: colors.blaze, backgroundColor: colors.steel }]}>
      <Tap onPress={onOpen} testID={`request-${item.id}`}>
        <View style={[styles.strip, { backgroundColor: colors.blaze }]}>
          <Text style={[text.label, { color: colors.ink }]}>Новая заявка</Text>
        </View>
        <View style={styles.body}>
          <Text style={text.mono}>{number}</Text>
          <Text numberOfLines={2} style={text.heading}>
            {title}
          </Text>
          <Text style={text.secondary}>
            {unbroken(dots(equipment.model, equipment.inventoryNumber, site.name))}
          </Text>
        </View>
      </Tap>
      <View style={styles.buttons}>
        <SideBySide>
          <PrimaryButton title="Принять" busy={busy} onPress={onAccept} />
          <PrimaryButton secondary title="Подробнее" onPress={onOpen} />
        </SideBySide>
      </View>
    </View>
  );
}

/**
 * Hidden overflow clips the filled strip to the card's rounded corners. The body drops its bottom
 * padding because the buttons below bring their own.
 */
const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: radius.md, overflow: "hidden" },
  strip: { paddingHorizontal: spacing.lg, paddingVertical: spacing.sm },
  body: { gap: spacing.xs, padding: spacing.lg, paddingBottom: 0 },
  buttons: { padding: spacing.lg },
});
