/*
 * Lists the additions of a request and offers on each card the actions its state and the user
 * allow. The rules come from `additionsView` and `additionActions`; this code turns their answers
 * into buttons. Decisions from the cards go through one shared `decide`, which posts to the server
 * and refreshes the requests, while composing and signing lead to their own screens. Steps still
 * on the phone matter too: queued additions are listed below the cards, and a queued signature
 * takes the actions off its card.
 */
import { router, useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { SessionUser } from "@/model/account/sessionUser";
import type { Addition } from "@/model/requests/additions";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { Entries } from "@/ui/Entries";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { spacing, useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { requestDetail } from "../queries";
import { type OwnStep, useOwnSteps } from "../steps/ownItems";
import { AdditionPricing } from "./AdditionPricing";
import { partsToAgree } from "./additionForm";
import {
  ADDITION_STEPS,
  type AdditionsView,
  additionActions,
  additionsView,
  additionTexts,
  focusedFirst,
  queuedAdditions,
  waitingSignature,
} from "./sectionRules";

interface Props {
  request: RequestDetail;
  user: SessionUser;
}

/** Works and parts beyond the request: what was found, what it costs, and whether the customer agrees. */
export function AdditionsSection({ request, user }: Props) {
  const { additionId: focusedId } = useLocalSearchParams<{ additionId?: string }>();
  const steps = useOwnSteps(request.id);
  // Held here and not in the cards, so at most one refusal is being typed at a time; opening
  // another closes the first.
  const [refusedId, setRefusedId] = useState<string | null>(null);
  const decide = useChange<Decision, unknown>({
    // Only a withdrawal is confirmed first. For the other steps this yields false.
    ask: ({ step }) =>
      step === "withdraw" && { title: "Отозвать дополнение?", yes: "Отозвать", destructive: true },
    // The step is the last part of the path, so the keys of `ADDITION_STEPS` must match the names
    // the server accepts. A step without a body sends an empty object.
    send: ({ id, step, body = {} }) => api(at("additions", id, step), { method: "POST", body }),
    // Tells from the request's additions whether the decision has taken effect. The state alone is
    // not enough for a refusal: an addition refused as "дорого" does not confirm a refusal sent
    // with another reason. Steps without a body skip that comparison.
    taken: ({ id, step, body }) =>
      becomes(requestDetail(request.id), ({ additions: now }) =>
        now.some(
          (addition) =>
            addition.id === id &&
            ADDITION_STEPS[step](addition) &&
            (!body || addition.rejectReason === body.reason),
        ),
      ),
    refresh: [["requests"]],
    // Closes the refusal only if it belongs to the addition just decided, so a refusal opened on
    // another card in the meantime stays open.
    done: (_, { id }) => setRefusedId((refused) => (refused === id ? null : refused)),
  });
  const view = additionsView(request, user, steps);
  const { id, additions } = request;
  const queued = queuedAdditions(steps, additions).filter(Boolean);
  // Must stay below the hooks, which have to run on each render. Queued additions keep the section
  // alive for the performer alone: with no additions on the server, one queued and no right to
  // compose, the performer sees the section and others do not.
  if (additions.length === 0 && !view.mayCompose && !(view.isPerformer && queued.length > 0)) return null;

  // Called with a part's id to open the form for that part, or with nothing for an ordinary
  // addition.
  const compose = (params: { reportPart?: string } = {}) =>
    router.push(requestScreenPath(id, "addition", params));
  return (
    <Section
      title="Дополнительные работы"
      awaits={additions.some((addition) => additionActions(addition, view).decide)}
    >
      {view.isPerformer && view.isWorking && (
        <Lines
          of={[
            {
              text: "Нашли работу сверх заявки — составьте дополнение. Делайте его, только когда заказчик согласует.",
              kind: "caption",
            },
          ]}
        />
      )}
      <Entries of={focusedFirst(additions, focusedId)}>
        {(addition) => (
          <AdditionCard
            addition={addition}
            signature={waitingSignature(steps, addition)}
            view={view}
            isFocused={addition.id === focusedId}
            decide={decide}
            isRefused={addition.id === refusedId}
            refuse={() => setRefusedId(addition.id)}
          />
        )}
      </Entries>
      <Lines of={queued} />
      {view.mayPriceReported &&
        partsToAgree(request, steps).map((part) => (
          <PrimaryButton
            key={part.id}
            secondary
            title={`Согласовать цену: ${part.name}`}
            onPress={() => compose({ reportPart: part.id })}
          />
        ))}
      {view.mayCompose && (
        <PrimaryButton
          secondary
          title={view.agreesAfterwards ? "Согласовать доп. работы и запчасти" : "Составить дополнение"}
          onPress={() => compose()}
        />
      )}
    </Section>
  );
}

interface Decision {
  id: string;
  /**
   * Both the key of the rule that recognises the step as done and the last segment of the path it
   * is posted to.
   */
  step: keyof typeof ADDITION_STEPS;
  /** Of a refusal. */
  body?: { reason: string };
}

interface CardProps {
  addition: Addition;
  /** The customer's answer, which waits on the phone. Until the server has it, nothing else may be decided. */
  signature: OwnStep | undefined;
  view: AdditionsView;
  /** A link has asked for it. */
  isFocused: boolean;
  decide: Change<Decision>;
  /** Its refusal is being typed. */
  isRefused: boolean;
  refuse(): void;
}

/**
 * Draws one addition with its texts and whatever may be done with it now. It holds no state: which
 * card is being refused and whether a decision is running both come from the section.
 */
function AdditionCard({ addition, signature, view, isFocused, decide, isRefused, refuse }: CardProps) {
  const { colors } = useTheme();
  const { id, requestId } = addition;
  // While an answer waits on the phone the set is empty, so pricing, signing and all the buttons
  // go away together; the texts still receive the signature and can tell of it.
  const may: Partial<ReturnType<typeof additionActions>> = signature ? {} : additionActions(addition, view);
  // `busy` comes from the change shared by the cards, so a running decision marks these buttons on
  // the other cards as well. Approval passes `isRefused` for `secondary`, which makes it step back
  // once a refusal is being typed.
  const button = (step: Decision["step"], title: string, secondary = true) => (
    <PrimaryButton
      secondary={secondary}
      title={title}
      busy={decide.busy}
      onPress={() => decide.run({ id, step })}
    />
  );
  return (
    <View style={[styles.card, isFocused && [styles.focused, { borderLeftColor: colors.blaze }]]}>
      <Lines of={additionTexts(addition, view, signature)} />
      {may.price && <AdditionPricing addition={addition} laborRate={view.terms?.laborRate} />}
      {may.permitInstallation && button("authorize-installation", "Разрешить установку инженеру", false)}
      {may.sign && (
        <PrimaryButton
          title="Подписать у заказчика"
          onPress={() => router.push(requestScreenPath(requestId, "addition-sign", { additionId: id }))}
        />
      )}
      {may.send && button("send", "Отправить заказчику")}
      {may.withdraw && button("withdraw", "Отозвать")}
      {may.decide && button("approve", "Согласовать", isRefused)}
      {may.decide &&
        (isRefused ? (
          <Refusal
            busy={decide.busy}
            reject={(reason) => decide.run({ id, step: "reject", body: { reason } })}
          />
        ) : (
          <PrimaryButton secondary title="Отклонить" disabled={decide.busy} onPress={refuse} />
        ))}
    </View>
  );
}

/**
 * Mounted only while its card is the one being refused, so the typed reason is lost when another
 * card takes over. The reason is trimmed before it is sent, and that trimmed text is what `taken`
 * later compares with the server's.
 */
function Refusal({ busy, reject }: { busy: boolean; reject(reason: string): void }) {
  const form = useForm({ reason: "" });
  // Reduces the text to a yes or no for the button, while `Missing` names what is lacking.
  const isShort = useRule(form, ({ reason }) => !!tooShort(reason));
  return (
    <>
      <FormField of={form} name="reason" label="Почему отказываетесь" placeholder="Сделаем своими силами" />
      <Missing of={form} names={({ reason }) => [tooShort(reason, 3, "причина отказа")]} />
      <PrimaryButton
        secondary
        title="Отклонить"
        busy={busy}
        disabled={isShort}
        onPress={() => reject(form.get().reason.trim())}
      />
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.lg },
  focused: { paddingLeft: spacing.md, borderLeftWidth: 4 },
});
