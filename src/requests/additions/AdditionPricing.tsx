/*
 * Lets someone fill in or change the prices of an addition's lines in place. The form has one text
 * field per line, named by the line's position, and pricesBody turns the typed texts into the
 * request body. Before posting, the addition is read again and compared with the one the form was
 * opened on. A successful save closes the form and refreshes the requests.
 */
import { useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { holds } from "@/core/taken";
import type { Addition, AdditionLine } from "@/model/requests/additions";
import { AppError } from "@/model/server/errors";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { readRequest, requestDetail } from "../queries";
import { arePriced, firstPrices, isPricedAnew, pricesBody, pricesLack } from "./sectionRules";

interface Props {
  addition: Addition;
  /** The company's, for works without a rate of their own. */
  laborRate: number | null | undefined;
}

/** The prices that engineers leave to those who assign them. */
export const AdditionPricing = (props: Props) => (
  <InPlace title={props.addition.priced ? "Изменить цены" : "Проставить цены"}>
    {(close) => <PricingForm {...props} close={close} />}
  </InPlace>
);

/**
 * Field names are positions as text, "0" for the first line, so firstPrices, pricesBody and the
 * fields must all keep to the order of `addition.lines`.
 */
function PricingForm({ addition, laborRate, close }: Props & { close(): void }) {
  const queries = useQueryClient();
  const form = useForm<string>(firstPrices(addition, laborRate));
  const save = useChange({
    // pricesBody can return null; NonNullable keeps such a result from being sent.
    send: async (body: NonNullable<ReturnType<typeof pricesBody>>, { user }) => {
      // The customer may have signed for the sum meanwhile, or a colleague has set another one.
      const { additions } = await readRequest(queries, addition.requestId);
      // Undefined when the request no longer has this addition; isPricedAnew gets that case too.
      const now = additions.find(({ id }) => id === addition.id);
      if (isPricedAnew(addition, now)) {
        // Throwing here skips the POST, so prices based on an outdated addition don't replace
        // newer ones.
        throw new AppError("STALE_VERSION", "Дополнение изменилось. Проверьте цены");
      }
      return api(at("additions", addition.id, "prices"), { method: "POST", body, user });
    },
    // Looks for the sent prices in the request's data. The id alone would prove nothing, as the
    // addition was there before the change; its lines have to match the body as well.
    taken: (body) =>
      holds(requestDetail(addition.requestId), ({ additions }) =>
        additions.some(({ id, lines }) => id === addition.id && arePriced(lines, body)),
      ),
    refresh: [["requests"]],
    refused: ["Цены не сохранены", "Проверьте связь"],
    done: close,
  });
  return (
    <Form
      of={form}
      body={(typed) => pricesBody(addition, typed)}
      lacks={(typed) => pricesLack(addition, typed)}
      change={save}
      save="Сохранить цены"
    >
      {addition.lines.map((line, place) => (
        <FormField
          // biome-ignore lint/suspicious/noArrayIndexKey: the server knows the lines by their order
          key={place}
          of={form}
          name={String(place)}
          label={priceLabel(line)}
          keyboardType="decimal-pad"
        />
      ))}
      <Lines of={[{ text: "Сумма посчитается с НДС по тарифам; инженер её не увидит", kind: "caption" }]} />
    </Form>
  );
}

/**
 * Work is priced by the hour and everything else by the unit: 2 hours give "2 ч — ставка, ₽/ч"
 * after the name, 3 of "шт" give "3 шт — цена, ₽".
 */
const priceLabel = (line: AdditionLine) =>
  line.kind === "WORK"
    ? `${line.name} · ${line.hours} ч — ставка, ₽/ч`
    : `${line.name} · ${line.quantity} ${line.unit} — цена, ₽`;
