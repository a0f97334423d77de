/*
 * Sends what the estimate form holds, either as one plain estimate or as a list of repair options.
 * Both ways share a single change, which picks the endpoint by the shape of the offer, reports the
 * result and then leaves the screen. A plain estimate is read from the stores at the moment of
 * pressing. Options are first collected one by one from the same form and rows, and only the
 * collected list is sent.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { books } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { formatRub } from "@/model/money/roubles";
import { Entries } from "@/ui/Entries";
import { FormField } from "@/ui/FormField";
import type { FormRows } from "@/ui/formRows";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { type Change, useChange } from "@/ui/useChange";
import { useLeave } from "@/ui/useLeave";
import { useAllRows } from "@/ui/useRows";
import { useRule } from "@/ui/useRule";
import type { Estimate, EstimateInput, EstimateOptionInput } from "../estimateRecords";
import { ESTIMATE_LIMITS } from "../estimateTotals";
import { requestEstimates } from "../queries";
import { TermFields } from "../TermFields";
import {
  type EstimateRow,
  type EstimateTyped,
  estimateBody,
  estimateOption,
  missingInRows,
  nameError,
  type Offer,
  offerIn,
  optionLine,
} from "./estimateForm";

interface Props {
  /** The request's. */
  id: string;
  form: FormStore<keyof EstimateTyped>;
  rows: FormRows<EstimateRow>;
}

/** Sends one estimate, or several ways to repair that the customer chooses from. */
export function SendEstimate({ id, form, rows }: Props) {
  const [offersOptions, setOffersOptions] = useState(false);
  // Kept here and not in `Options`, so switching to the plain estimate and back does not lose the
  // options already added.
  const [options, setOptions] = useState<readonly EstimateOptionInput[]>([]);
  const leave = useLeave();
  const send = useChange({
    // `options` exists only in an offer of several, so its presence decides the path. The key goes
    // along as the request's idempotency key.
    send: (sent: Offer, { key }) =>
      api<Estimate | Estimate[]>(at("requests", id, "options" in sent ? "estimate-options" : "estimates"), {
        method: "POST",
        body: sent,
        idempotencyKey: key,
      }),
    // `offerIn` looks for what was sent among the estimates that were not there before.
    taken: (sent) => books("estimate", requestEstimates(id), (now, before) => offerIn(now, before, sent)),
    refresh: [["requests"]],
    refused: ["Не отправлено", "Проверьте связь"],
    done: (made) => {
      // Options come back as an array, which has no `total`; a plain estimate has one.
      if ("total" in made) void tell("Смета отправлена", formatRub(made.total));
      else void tell("Варианты отправлены", "Собственник выберет вариант ремонта");
      leave();
    },
  });
  return (
    <>
      <PrimaryButton
        secondary
        title={offersOptions ? "Обычная смета" : "Предложить варианты ремонта"}
        disabled={send.busy}
        onPress={() => setOffersOptions(!offersOptions)}
      />
      {offersOptions ? (
        <>
          <Options form={form} rows={rows} options={options} change={setOptions} />
          <SendOptions form={form} options={options} send={send} />
        </>
      ) : (
        <SendPlain form={form} rows={rows} send={send} />
      )}
    </>
  );
}

interface SendPlainProps extends Omit<Props, "id"> {
  /**
   * Narrower than the shared change, so this part can send nothing but a plain estimate.
   */
  send: Change<EstimateInput>;
}

function SendPlain({ form, rows, send }: SendPlainProps) {
  const all = useAllRows(rows);
  // Uses the same function as `submit`, so the button opens exactly when there is a body to send.
  const isReady = useRule(form, (typed) => estimateBody(typed, all) !== null);
  const submit = () => {
    // Both stores are read afresh on the press, and the body is checked again because
    // `estimateBody` gives null for unfinished input.
    const body = estimateBody(form.get(), rows.get().rows);
    if (body) send.run(body);
  };
  return (
    <>
      <Missing of={rows} names={(typed) => missingInRows(typed.rows)} />
      <PrimaryButton title="Отправить смету" busy={send.busy} disabled={!isReady} onPress={submit} />
    </>
  );
}

interface SendOptionsProps extends Pick<Props, "form"> {
  options: readonly EstimateOptionInput[];
  send: Change<{ options: readonly EstimateOptionInput[] }>;
}

function SendOptions({ form, options, send }: SendOptionsProps) {
  // A named one that was not added would be missing without a word.
  const isNameTyped = useRule(form, ({ optionName }) => optionName.trim() !== "");
  // At least two are needed, since one option leaves the customer nothing to choose from.
  const { length } = options;
  return (
    <>
      <Missing of={form} names={() => [length === 0 && "два варианта", length === 1 && "второй вариант"]} />
      <Lines
        of={[
          length > 1 &&
            isNameTyped && {
              text: "Добавьте заполненный вариант или сотрите его название",
              kind: "secondary",
              tone: "warn",
            },
        ]}
      />
      <PrimaryButton
        title="Отправить варианты"
        busy={send.busy}
        disabled={length < 2 || isNameTyped}
        onPress={() => send.run({ options })}
      />
    </>
  );
}

interface OptionsProps extends Omit<Props, "id"> {
  options: readonly EstimateOptionInput[];
  change(options: readonly EstimateOptionInput[]): void;
}

/**
 * Works on a list owned by the parent: adding and removing both pass a new array to `change`. An
 * option is removed by identity, so the objects in the list must not be copied between renders.
 */
function Options({ form, rows, options, change }: OptionsProps) {
  const all = useAllRows(rows);
  // The full list has its own message, so the list of missing things is left empty then.
  const isFull = options.length >= ESTIMATE_LIMITS.MAX_OPTIONS;
  // Covers everything at once: the rows, the date, the terms, a free name and room for one more.
  const mayAdd = useRule(form, (typed) => estimateOption(typed, all, options) !== null);
  const add = () => {
    const option = estimateOption(form.get(), rows.get().rows, options);
    if (!option) return;
    change([...options, option]);
    // Only the name is cleared. Left in place, it would be reported as taken by the option just
    // added and would keep the options from being sent. Rows and terms stay as the start of the
    // next option.
    form.fill({ optionName: "" });
  };
  return (
    <>
      <Entries apart of={options} by={(option) => option.name}>
        {(option) => (
          <>
            <Lines of={[optionLine(option)]} />
            <PrimaryButton
              secondary
              title={`Убрать вариант «${option.name}»`}
              onPress={() => change(options.filter((other) => other !== option))}
            />
          </>
        )}
      </Entries>
      <FormField
        of={form}
        name="optionName"
        label="Название варианта"
        maxLength={100}
        error={({ optionName }) => nameError(optionName, options)}
      />
      <TermFields of={form} />
      <Missing
        of={form}
        names={({ optionName, leadDays }) =>
          mayAdd || isFull
            ? []
            : [
                ...missingInRows(all),
                tooShort(optionName, 2, "название варианта"),
                !leadDays.trim() && "срок работ",
              ]
        }
      />
      <Lines
        of={[
          isFull && {
            text: `Можно отправить до ${ESTIMATE_LIMITS.MAX_OPTIONS} вариантов`,
            kind: "secondary",
            tone: "warn",
          },
        ]}
      />
      <PrimaryButton secondary title="Добавить заполненный вариант" disabled={!mayAdd} onPress={add} />
    </>
  );
}
