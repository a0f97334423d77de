/*
 * Works out from the request, the user's abilities and the steps still queued which one action to
 * offer, what to say beside it and what holds it back. A tap goes through take: a step with a
 * screen of its own is routed there, an immediate one runs through useChange. Steps under way keep
 * the buttons busy, a reason against completing disables the main one, and warranty issues put a
 * notice in its place. All hooks run before the first return, and what is drawn follows from their
 * results.
 */
import { useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { useSession } from "@/core/session";
import { tell } from "@/device/dialogs";
import { evenLines } from "@/device/evenLines";
import { abilitiesOf } from "@/model/account/rights";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { TRANSITIONS, type TransitionCode } from "@/model/requests/transitions";
import { waitingState } from "@/sync/queueTexts";
import { useRoomForTyping } from "@/ui/keyboard";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useCloseIssues } from "@/warranty/useCloseIssues";
import { WarrantyCloseNotice } from "@/warranty/WarrantyCloseNotice";
import { useActionQueue } from "../actionProvider";
import { ActLine } from "./ActLine";
import { useOwnSteps } from "./ownItems";
import { tellRefusal } from "./refusals";
import { actionDoneMessage, type ImmediateStep, isImmediate, primaryAction, statusHint } from "./stepRules";
import { isStarted, start, takeStep, useIsStepSent } from "./takeStep";

interface Props {
  /** As the card shows it: past the steps that the user has taken and the phone has not sent yet. */
  request: RequestDetail;
  /** Why the works can't be completed yet. */
  completeBlocked?: string | null;
  /** Leads to the part of the card where that can be mended. */
  unblock(): void;
}

/** The steps with a screen of their own, as it is called below the request's path. A row joins with its screen. */
const SCREENS: { readonly [C in TransitionCode]?: "assign" | "complete" | "close" | "return" | "decline" } = {
  ASSIGN: "assign",
  COMPLETE: "complete",
  CLOSE: "close",
  RETURN: "return",
  DECLINE: "decline",
};

/** What may be done instead of the next step. */
const ASIDE: readonly TransitionCode[] = ["RETURN", "DECLINE"];

/** The strip under the request's card: where the request stands, and the one step that comes next. */
export function ActionBar({ request, completeBlocked, unblock }: Props) {
  const { text, tone } = useTheme();
  const { user } = useSession();
  const queries = useQueryClient();
  const queue = useActionQueue();
  const queued = useOwnSteps(request.id);
  const step = useChange<ImmediateStep>({
    send: async (code) => {
      // START is not given the queue; the other steps are, together with the user's id, which is
      // why they need a user.
      if (code === "START") await start(request, queries);
      else if (user) await takeStep(code, request, { userId: user.id, queue, queries });
    },
    taken: (code) => (code === "START" ? isStarted(request, user?.id) : "onPhone"),
    refused: (failure, title) => void tellRefusal(failure, "Действие не выполнено", title),
    // Only START is confirmed with a dialog.
    done: (_, code) => {
      if (code === "START") void tell("Готово", actionDoneMessage(code, request.number));
    },
  });
  const isBeingSent = useIsStepSent(request.id);

  const { id, availableTransitions: allowed, contractor, assignedTo } = request;
  const { owner, assign: dispatcher } = abilitiesOf(user);
  const main = primaryAction(allowed, {
    owner,
    dispatcher,
    reassign: assignedTo !== null,
    contracted: contractor !== null,
  });
  // The reason concerns completing the works alone, so it must not hold back any other step that
  // comes next.
  const blocked = main?.code === "COMPLETE" ? completeBlocked : null;
  // The line that opens the act is for an owner's closed request without a contractor. If that
  // request has no act, the plain hint stands there.
  const act = owner && request.status === "CLOSED" && !contractor ? request.act : null;
  // A step that has no screen and is not immediate gets no button, because take would do nothing
  // with it.
  const button = main && (isImmediate(main.code) || SCREENS[main.code]) ? main : null;
  // The condition goes in as an argument because a hook can't be called only when closing comes
  // next.
  const { issues, isLoading: checksWarranty } = useCloseIssues(request, main?.code === "CLOSE");
  const hint = statusHint(request, { owner, dispatcher, mayNotClose: issues.length > 0 });
  // Works are returned by the one who would accept them.
  const mayReturn = dispatcher && main?.code === "CLOSE";
  // Keeps the order of ASIDE, whatever order the allowed steps come in. DECLINE only has to be
  // allowed; RETURN also needs a dispatcher for whom closing comes next.
  const aside = ASIDE.filter((code) => allowed.includes(code) && (code !== "RETURN" || mayReturn));
  // A failed step doesn't count as waiting, so it does not keep the button busy and the user can
  // take the step again.
  const waits = queued.find((waiting) => waiting.code === main?.code && waiting.status !== "failed");
  // Covers a step run from this bar, one reported as being sent for this request, and one waiting
  // in the queue. The buttons aside are disabled by it too, so a request can't be declined while
  // its next step is on the way.
  const busy = step.busy || isBeingSent || !!waits;
  const take = (code: TransitionCode) => {
    const screen = SCREENS[code];
    if (screen) router.push(requestScreenPath(id, screen));
    else if (isImmediate(code)) step.run(code);
  };
  // Has to stay below the hooks: returning before them would change their number between renders,
  // which React does not allow.
  if (!hint && !button) return null;
  // A report waiting in the queue takes over the whole strip, so neither the main step nor RETURN
  // or DECLINE can be tapped until it has gone or failed.
  if (waits?.code === "COMPLETE") {
    return (
      <Bar>
        <Hint alone text={`Отчёт: ${waitingState(waits.waitsFor)}`} />
      </Bar>
    );
  }
  // Without a main step there is nothing to stand aside from, so RETURN and DECLINE don't show
  // even if they are allowed.
  const others =
    main &&
    aside.map((code) => (
      <PrimaryButton
        key={code}
        secondary
        title={TRANSITIONS[code].label}
        disabled={busy}
        onPress={() => take(code)}
      />
    ));

  // A reason that blocks completing takes the place of the hint and links to its remedy, while the
  // button stays visible but disabled. The button is disabled during the warranty check too, so
  // closing can't get ahead of it. Once there are issues, the button goes and the steps aside move
  // into the notice.
  return (
    <Bar>
      {blocked ? (
        <Tap role="link" onPress={unblock} style={styles.blocked}>
          <View style={styles.reason}>
            <Hint blocked text={blocked} />
          </View>
          <Text aria-hidden style={[text.heading, tone.warn]}>
            ↑
          </Text>
        </Tap>
      ) : (
        hint && (act ? <ActLine id={id} act={act} hint={hint} /> : <Hint alone={!button} text={hint} />)
      )}
      {button && issues.length === 0 && (
        <PrimaryButton
          large
          title={button.label}
          busy={busy}
          disabled={!!blocked || checksWarranty}
          onPress={() => take(button.code)}
        />
      )}
      {issues.length > 0 ? (
        <WarrantyCloseNotice request={request} issues={issues}>
          {others}
        </WarrantyCloseNotice>
      ) : (
        <SideBySide buttons>{others}</SideBySide>
      )}
    </Bar>
  );
}

/**
 * The room for the keyboard is last in the list of styles, so whatever it sets wins over the bar's
 * own padding.
 */
function Bar({ children }: { children: ReactNode }) {
  const { colors } = useTheme();
  const room = useRoomForTyping();
  return (
    <View
      testID="action-bar"
      style={[styles.bar, { backgroundColor: colors.steel, borderTopColor: colors.plate }, room]}
    >
      {children}
    </View>
  );
}

/**
 * Alone centres the words when no button follows them; blocked gives them the colour of a warning.
 */
function Hint({ text: hint, alone, blocked }: { text: string; alone?: boolean; blocked?: boolean }) {
  const { text, tone } = useTheme();
  return (
    <Text
      // The bar always stands there: with the largest letters it would leave no room for the card.
      maxFontSizeMultiplier={1.3}
      {...evenLines([text.secondary, alone && styles.alone, blocked && tone.warn])}
    >
      {hint}
    </Text>
  );
}

const styles = StyleSheet.create({
  bar: { gap: spacing.md, padding: spacing.lg, paddingTop: spacing.md, borderTopWidth: 1 },
  alone: { textAlign: "center" },
  blocked: { minHeight: TAP_SIZE, flexDirection: "row", alignItems: "center", gap: spacing.md },
  reason: { flex: 1 },
});
