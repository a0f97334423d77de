/*
 * Lets the user reserve free stock for one of the repairs queued for a part. A repair and a source
 * are picked from the lists of the forecast, and together they set the limit for the typed
 * quantity. The same check enables the button and guards the submit. The reservation goes to the
 * request of the chosen repair, and the forecast for the same days is then consulted to tell
 * whether it was made.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { books } from "@/core/taken";
import type { ReserveForecastStockInput } from "@/model/parts/requestStockBodies";
import type { IssueQueue } from "@/model/parts/stockForecast";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { quantityError } from "../quantityError";
import { stockForecast } from "../queries";
import { type Horizon, isReservedSo, reservable, reserveLimit } from "./forecastRules";

interface Props {
  /** Of the forecast on the screen. */
  days: Horizon;
  /**
   * The part itself, as opposed to the id of a queue row, which is sent as lineId.
   */
  partId: string;
  unit: string;
  queue: IssueQueue;
}

/** Gives free stock to one of the repairs that wait for a part. */
export function ReserveQueue(props: Props) {
  return (
    <Fold title={`Очередь выдачи · ${props.queue.rows.length}`}>
      <Reserve {...props} />
    </Fold>
  );
}

type Source = IssueQueue["sources"][number];
/**
 * One warehouse can offer several lots, so its id alone would not tell the sources apart. Stock
 * without a lot gives a key such as "w1/", and lot 5 there gives "w1/5".
 */
const sourceKey = ({ warehouseId, lotId }: Source) => `${warehouseId}/${lotId ?? ""}`;

function Reserve({ days, partId, unit, queue: { rows, sources } }: Props) {
  const { text } = useTheme();
  const form = useForm({ quantity: "" });
  // Ids are kept and not the objects, so that after a refresh the choice points to the fresh row
  // with its new quantity. If that row is gone, nothing is selected.
  const [rowId, setRowId] = useState<string>();
  const [chosenSource, setChosenSource] = useState<string>();
  const row = rows.find(({ id }) => id === rowId);
  const source = sources.find((one) => sourceKey(one) === chosenSource);
  // Worked out on each render from both choices, so changing either one moves the bound for the
  // field, the button and the submit alike.
  const limit = reserveLimit(row, source);
  // Null from reservable means that the quantity cannot be reserved; submit relies on the same
  // answer.
  const ready = useRule(form, ({ quantity }) => reservable(quantity, limit) !== null);
  const reserve = useChange({
    // The requestId is split off because it belongs in the path; the rest is the body. The key is
    // passed on as the idempotency key.
    send: ({ requestId, ...body }: ReserveForecastStockInput & { requestId: string }, { key }) =>
      api(at("requests", requestId, "planned-parts", "reserve"), {
        method: "POST",
        body,
        idempotencyKey: key,
      }),
    // Looks for the reservation in the forecast of the days on the screen; undefined means that it
    // does not show there.
    taken: (body) =>
      books(`reserve for ${body.lineId}`, stockForecast(days), (now) =>
        isReservedSo(now, body) ? now : undefined,
      ),
    refresh: [["requests"], ["stock"]],
    // Only the quantity is emptied. The repair and source stay chosen as long as the refreshed
    // lists still hold them.
    done: () => form.fill({ quantity: "" }),
    refused: "here",
  });
  const submit = () => {
    // Reads the form at the moment of the press and parses it again, because ready only says yes
    // or no and does not give the number.
    const quantity = reservable(form.get().quantity, limit);
    // The choices may have vanished with a refresh, so all three are needed before anything is
    // sent.
    if (!row || !source || quantity === null) return;
    const { warehouseId, lotId } = source;
    // The expectedQuantity is what the queue shows for the repair, not what was typed. Reserving 2
    // for a repair that shows 5 sends quantity 2 and expectedQuantity 5.
    reserve.run({
      requestId: row.requestId,
      lineId: row.id,
      partId,
      warehouseId,
      lotId,
      quantity,
      expectedQuantity: row.quantity,
    });
  };
  return (
    <>
      <Group gap="sm">
        <Text style={text.secondary}>Какой ремонт обеспечить</Text>
        {rows.map(({ id, number, title, on, quantity }) => (
          <OptionRow
            key={id}
            title={dots(number, title)}
            subtitle={dots(formatDate(on), `${formatNumber(quantity)} ${unit}`)}
            selected={id === rowId}
            onPress={() => setRowId(id)}
          />
        ))}
      </Group>
      <Group gap="sm">
        <Text style={text.secondary}>
          {sources.length > 0 ? "Откуда зарезервировать" : "Доступного остатка для выдачи нет."}
        </Text>
        {sources.map((one) => (
          <OptionRow
            key={sourceKey(one)}
            title={one.warehouse}
            subtitle={dots(one.lot ?? "без партии", `${formatNumber(one.quantity)} ${unit}`)}
            selected={one === source}
            onPress={() => setChosenSource(sourceKey(one))}
          />
        ))}
      </Group>
      {limit > 0 && (
        <FormField
          of={form}
          name="quantity"
          label={dots("Количество", `до ${formatNumber(limit)} ${unit}`)}
          keyboardType="decimal-pad"
          error={({ quantity }) => quantityError(quantity, limit)}
        />
      )}
      <Failure of={[reserve]} />
      <Lines of={[reserve.ok && { text: "Резерв сохранён", kind: "secondary", tone: "safe" }]} />
      <Missing
        // One that is reserved begins anew.
        key={String(reserve.ok)}
        of={form}
        names={({ quantity }) => [
          !row && "ремонт",
          !source && "откуда зарезервировать",
          limit > 0 && !quantity.trim() && "количество",
        ]}
      />
      <PrimaryButton title="Зарезервировать" disabled={!ready} busy={reserve.busy} onPress={submit} />
    </>
  );
}
