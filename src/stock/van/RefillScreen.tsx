/*
 * Lets a user with the right to write stock answer a van's refill request, by sending parts from a
 * warehouse or by refusing with a reason; others see what was asked. RefillScreen finds the
 * request among the pending ones and owns the two changes that answer it. Refill holds the chosen
 * warehouse and the typed quantities, which Asked fills line by line and Answer reads when the
 * button is pressed. After either answer the user is told and the screen is left.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { StockRefill, StockRow } from "@/model/parts/stockRecords";
import { withComma } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Missing } from "@/ui/Missing";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { QuantityInput } from "@/ui/QuantityInput";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { allRefills, pendingRefills, warehouseStock, warehouses } from "../queries";
import { useCompanyStockRights } from "../useCompanyStockRights";
import {
  type AnsweredLines,
  answeredLines,
  askedLines,
  isAnsweredSo,
  isShort,
  sourcesOf,
} from "./refillAnswer";

const REFUSED = ["Не получилось", "Проверьте связь и повторите"] as const;

/** A dispatcher fills up a van from a warehouse, or tells the engineer why not. */
export function RefillScreen() {
  const { text } = useTheme();
  const { id } = useLocalSearchParams<{ id: string }>();
  const refills = useQuery(pendingRefills());
  // Kept here: an answered request leaves the list, and its card goes with it.
  const answers = useAnswers(id);
  return (
    <Screen>
      <Loaded of={refills} wait={<Spinner />} failed={({ message }) => message} retry="Повторить загрузку">
        {(all) => {
          // The list holds pending requests, so an id that isn't found means the request was
          // answered or withdrawn, not that loading failed.
          const refill = all.find((one) => one.id === id);
          // The key ties the card to its request: with another id in the route React builds a new
          // card, and the old quantities and warehouse don't carry over.
          if (refill) return <Refill key={id} of={refill} answers={answers} />;
          return <Text style={text.body}>Запрос уже обработан или отозван.</Text>;
        }}
      </Loaded>
    </Screen>
  );
}

interface RefillProps {
  of: StockRefill;
  answers: ReturnType<typeof useAnswers>;
}

function Refill({ of: refill, answers }: RefillProps) {
  const { text } = useTheme();
  const { write } = useCompanyStockRights();
  // Starts empty and is keyed by part id; the asked quantities come in as presets from the inputs
  // in Asked.
  const form = useForm<string>({});
  const [chosenId, setChosenId] = useState<string | null>(null);
  // Without the right to write, the warehouses are not asked for. The sources then stay empty,
  // sourceId stays null and no stock is loaded, unless that data is already in the cache.
  const all = useQuery({ ...warehouses(), enabled: write });
  const sources = sourcesOf(all.data ?? []);
  // A single source counts as chosen without a tap; with two or more this stays null until the
  // dispatcher picks one. Working it out on each render spares an effect that would have to set
  // the state once the list has loaded.
  const sourceId = chosenId ?? (sources.length === 1 ? sources[0]!.id : null);
  // The fallback id just satisfies the types, as the query doesn't run while there is no
  // warehouse.
  const source = useQuery({ ...warehouseStock(sourceId ?? ""), enabled: sourceId !== null });
  return (
    <>
      <Lines
        of={[
          { text: `«${refill.warehouse.name}»`, kind: "heading" },
          { text: dots(refill.requestedBy.fullName, formatDateTime(refill.createdAt)), kind: "secondary" },
          refill.note,
        ]}
      />
      {write && (
        <>
          <Text role="heading" style={[text.label, styles.caption]}>
            Откуда
          </Text>
          <Loaded of={all} retryTells retry="Повторить загрузку складов">
            {() =>
              sources.length > 0 ? (
                <Group gap="sm">
                  {sources.map(({ id, name, positions }) => (
                    <OptionRow
                      key={id}
                      title={name}
                      subtitle={`${positions} поз.`}
                      selected={id === sourceId}
                      onPress={() => setChosenId(id)}
                    />
                  ))}
                </Group>
              ) : (
                <Text style={text.secondary}>
                  Нет действующего центрального склада — заведите его в веб-кабинете.
                </Text>
              )
            }
          </Loaded>
        </>
      )}
      <Text role="heading" style={[text.label, styles.caption]}>
        Что просят
      </Text>
      <Entries of={refill.lines} by={(line) => line.part.id}>
        {(line) => (
          <Asked
            line={line}
            source={sourceId === null ? undefined : source.data}
            typed={form}
            isFilled={write}
          />
        )}
      </Entries>
      {write && (
        <Answer
          answers={answers}
          to={refill}
          sourceId={sourceId}
          isToChoose={sourceId === null && sources.length > 0}
          quantities={form}
        />
      )}
    </>
  );
}

interface AskedProps {
  line: StockRefill["lines"][number];
  /**
   * Undefined while no warehouse is chosen or its stock hasn't come yet. That differs from an
   * empty array, which is a loaded stock without rows.
   */
  source: readonly StockRow[] | undefined;
  typed: FormStore;
  /** The user says how much to send. */
  isFilled: boolean;
}

function Asked({ line, source, typed, isFilled }: AskedProps) {
  const { part, quantity } = line;
  // Worked out from the typed quantities together with the stock, so the line can change both
  // while typing and when another warehouse is picked.
  const short = useRule(typed, (quantities) => isShort(line, quantities, source));
  // Built once for both cases: on its own for a user who just reads, or inside the quantity input
  // for one who answers.
  const words = <Lines of={askedLines(line, source, short)} />;
  if (!isFilled) return words;
  return (
    <QuantityInput
      of={typed}
      name={part.id}
      label={`Сколько отправить: ${part.name}`}
      preset={withComma(quantity)}
    >
      {words}
    </QuantityInput>
  );
}

function useAnswers(id: string) {
  const leave = useLeave();
  // React Query matches keys by their beginning, so this short key covers the lists of requests
  // and warehouses as well as the stock itself, as far as their keys start with "stock".
  const refresh = [["stock"]] as const;
  const fulfil = useChange({
    // The van's name travels with the change for the message in done, and is taken out here so
    // that it isn't posted.
    send: ({ van: _, ...body }: { van: string; fromId: string; lines: AnsweredLines }, { key }) =>
      api(at("stock", "refills", id, "fulfil"), { method: "POST", body, idempotencyKey: key }),
    // Looks in the full list because an answered request is no longer among the pending ones. The
    // id alone wouldn't do: the lines are compared too, so that an answer with other quantities
    // isn't taken for this one.
    taken: ({ lines }) =>
      taken(allRefills(), (all) => all.find((one) => one.id === id && isAnsweredSo(one, lines))),
    refresh,
    done: (_, { van }) => {
      tell("Отправлено", `«${van}» пополнена — инженеру придёт уведомление`);
      leave();
    },
    refused: REFUSED,
  });
  const reject = useChange({
    send: (comment: string) =>
      api(at("stock", "refills", id, "reject"), { method: "POST", body: { comment } }),
    // Here status and comment must both match, so a refusal with another reason doesn't count as
    // this one. Answer trims the comment before it is run, which keeps spaces at its ends out of
    // the comparison.
    taken: (comment) =>
      taken(allRefills(), (all) =>
        all.find((one) => one.id === id && one.status === "REJECTED" && one.comment === comment),
      ),
    refresh,
    done: () => {
      tell("Отклонено", "Инженеру придёт уведомление с причиной");
      leave();
    },
    refused: REFUSED,
  });
  return { fulfil, reject };
}

/**
 * The changes come from RefillScreen through Refill; this part just runs them and shows when they
 * are busy.
 */
interface AnswerProps extends Pick<RefillProps, "answers"> {
  to: StockRefill;
  /**
   * Null while no warehouse is settled on, which keeps the refill button disabled. A refusal
   * doesn't need one.
   */
  sourceId: string | null;
  /** There are warehouses, and the dispatcher has not said which. */
  isToChoose: boolean;
  quantities: FormStore;
}

function Answer({
  answers: { fulfil, reject },
  to: { lines, warehouse },
  sourceId,
  isToChoose,
  quantities,
}: AnswerProps) {
  const { text } = useTheme();
  // Kept outside the refusal branch, so a reason typed before pressing cancel is still there when
  // the form is opened again.
  const reason = useForm({ comment: "" });
  const [rejecting, setRejecting] = useState(false);
  // A null from answeredLines means that the quantities can't be sent as they stand. The rule
  // hands on just a yes or no, not the lines.
  const ready = useRule(quantities, (typed) => answeredLines(lines, typed) !== null);
  const lacksReason = useRule(reason, ({ comment }) => !!tooShort(comment));
  // Replaces the refill button as well, so the two answers are never on offer together. It has to
  // follow the hooks above, which must run on each render.
  if (rejecting) {
    return (
      <>
        <FormField
          of={reason}
          name="comment"
          label="Причина отказа"
          placeholder="Причина: нет на складе, заказали — привезут в пятницу"
          multiline
        />
        <Missing of={reason} names={({ comment }) => [tooShort(comment, 3, "причина отказа")]} />
        <PrimaryButton
          title="Отклонить запрос"
          disabled={lacksReason}
          busy={reject.busy}
          onPress={() => reject.run(reason.get().comment.trim())}
        />
        <Lines of={[{ text: "Отмена", press: () => setRejecting(false) }]} />
      </>
    );
  }
  return (
    <>
      <Group gap="sm">
        {/* At once: the quantities are filled in, so nothing has to be typed before the button is wanted. */}
        <Lines
          of={[
            isToChoose && { text: "Не хватает: склад, откуда отправить", kind: "secondary", tone: "warn" },
          ]}
        />
        <PrimaryButton
          title="Пополнить"
          disabled={sourceId === null || !ready}
          busy={fulfil.busy}
          onPress={() => {
            // Read again at the moment of pressing, because ready is a plain boolean and the lines
            // themselves are needed for the request.
            const answered = answeredLines(lines, quantities.get());
            // The button is disabled in these cases already; the check also rules out null for the
            // types of fromId and lines.
            if (sourceId && answered) fulfil.run({ van: warehouse.name, fromId: sourceId, lines: answered });
          }}
        />
        <Text style={text.caption}>
          0 — позицию не отправлять. Перемещение со склада в машину, инженеру — уведомление.
        </Text>
      </Group>
      <PrimaryButton secondary title="Отклонить" onPress={() => setRejecting(true)} />
    </>
  );
}

const styles = StyleSheet.create({
  caption: { paddingTop: spacing.sm },
});
