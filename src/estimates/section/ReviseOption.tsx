/*
 * Form in which a contractor reprices an option line by line and changes its lead time, warranty
 * and validity. The fields start from the current estimate and are kept as text; revisionLacks
 * names what is blank, and revisionOf turns the text into a body that the schema accepts or
 * refuses. The accepted body is posted as a revision of this option, and afterwards the form
 * closes through `close`.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears, hasKept } from "@/core/taken";
import { numberError } from "@/model/text/decimals";
import { formatDateInput } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { type Estimate, type EstimateOptionRevision, estimateOptionRevisionSchema } from "../estimateRecords";
import { ESTIMATE_LIMITS } from "../estimateTotals";
import { requestEstimates } from "../queries";
import { TermFields } from "../TermFields";
import { lineNotes, priceOf, revisionLacks, revisionOf } from "./sectionRules";

interface Props {
  requestId: string;
  estimate: Estimate;
  close(): void;
}

/** New prices and terms for an option that the customer has sent back. */
export function ReviseOption({ requestId, estimate, close }: Props) {
  const { id, lines, option, validUntil } = estimate;
  // Prices are keyed by line index because revisionOf and revisionLacks look them up that way:
  // lines at 100 and 250 give { "0": "100", "1": "250" } beside the named terms. Names would not
  // do as keys, since two lines may share one.
  const form = useForm<string>({
    ...Object.fromEntries(lines.map((line, index) => [String(index), String(priceOf(line))])),
    leadDays: String(option?.leadDays ?? ""),
    warrantyMonths: String(option?.warrantyMonths ?? ""),
    validUntil: validUntil ? formatDateInput(validUntil) : "",
  });
  // The key given to `send` travels as the idempotency key, so it has to come from useChange and
  // not be made up here.
  const revise = useChange<EstimateOptionRevision, unknown>({
    send: (body, { key }) =>
      api(at("requests", requestId, "estimate-options", id, "revise"), {
        method: "POST",
        body,
        idempotencyKey: key,
      }),
    // A revision shows up as another estimate that points back through replacesOptionId, so the id
    // alone is not enough: the values must match the body too. The option's terms are spread to
    // the top level and the prices rebuilt from the lines in order, because the body has them in
    // that shape.
    taken: (body) =>
      appears(
        `revision of ${id}`,
        requestEstimates(requestId),
        (all) => all,
        (made) =>
          made.replacesOptionId === id &&
          hasKept({ ...made, ...made.option, prices: made.lines.map(priceOf) }, body),
      ),
    refresh: [["requests"]],
    refused: "here",
    done: close,
  });
  // When the schema refuses the typed values, `data` is undefined and there is no body. A blank
  // price, for instance, becomes NaN in revisionOf and is refused instead of being sent as 0.
  return (
    <Form
      of={form}
      body={(typed) => estimateOptionRevisionSchema.safeParse(revisionOf(typed, estimate)).data}
      change={revise}
      lacks={(typed) => revisionLacks(typed, estimate)}
      save="Отправить правку варианта"
      cancel={close}
    >
      <Lines of={[{ text: `Доработать вариант «${option?.name}»`, kind: "secondary" }]} />
      {lines.map(({ name }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a sent option keeps its lines in their places
        <Group key={index}>
          <FormField
            of={form}
            name={String(index)}
            label={name}
            keyboardType="decimal-pad"
            error={(typed) => numberError(typed[index], { most: ESTIMATE_LIMITS.MAX_TOTAL })}
          />
          <Lines of={lineNotes(estimate, index)} />
        </Group>
      ))}
      <TermFields of={form} />
      <DateField of={form} name="validUntil" label="Действует до" />
    </Form>
  );
}
