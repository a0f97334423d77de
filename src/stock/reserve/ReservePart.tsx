/*
 * Reserves a part for a request from a chosen warehouse, or first moves it to another warehouse.
 * The request's own lines give the starting quantity, warehouse and lot; after that the user's
 * choices rule. Stock rows and active warehouses together give the rows on offer, and the chosen
 * row sets the limits for both buttons. A finished move makes its target the new source, so that
 * the reservation can follow from there. Both changes share one busy flag and one place for
 * failures.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { type StockRow, WAREHOUSE_KIND_LABELS, type Warehouse } from "@/model/parts/stockRecords";
import { requestPartShortage } from "@/model/parts/stockRules";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { requestDetail } from "@/requests/queries";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { OptionRows } from "@/ui/OptionRows";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useRule } from "@/ui/useRule";
import { MOVE_STOCK } from "../moveStock";
import { quantityError } from "../quantityError";
import { partStock, warehouses } from "../queries";
import type { StockRequest } from "./RequestStock";
import {
  type ChosenPart,
  isReservation,
  offeredRows,
  ownStockLine,
  plannedWith,
  presetFor,
  type Reservation,
  reservableFrom,
  typedQuantity,
} from "./reserveRules";

/**
 * The request comes from the card and may be refreshed while this form is open; the part stays the
 * same for as long as the form lives.
 */
interface Props {
  part: ChosenPart;
  request: StockRequest;
  back(): void;
}

/** Holds a part for the request in one of the warehouses, or moves it to another one first. */
export function ReservePart({ part, request, back }: Props) {
  // Worked out once, at the first render: a later refresh of the request must not overwrite what
  // the user has typed or chosen since.
  const [preset] = useState(() => presetFor(part.id, request.parts));
  const form = useForm({ quantity: preset.quantity });
  const [sourceId, setSourceId] = useState(preset.warehouseId);
  // Null until a target is picked, and again after each change of source; the move button stays
  // off meanwhile.
  const [targetId, setTargetId] = useState<string | null>(null);
  const [lotId, setLotId] = useState(preset.lotId);
  const all = useQuery(warehouses());
  const stock = useQuery(partStock(part.id));

  // The other parts go out as the card shows them: only a change of the parts refuses the reservation.
  const withVersion = useFormVersion(
    requestDetail(request.id),
    ({ updatedAt, parts }) => ({ version: updatedAt, sent: parts }),
    false,
  );
  // The PUT carries the whole list of planned parts, not just the new one, so plannedWith puts the
  // reservation among the request's other lines. That is why the version goes along: a list built
  // on outdated parts would undo somebody else's change.
  const reserve = useChange({
    send: (reservation: Reservation) =>
      withVersion((ifMatch) =>
        api(at("requests", request.id, "planned-parts"), {
          method: "PUT",
          body: { parts: plannedWith(reservation, request.parts) },
          ifMatch,
        }),
      ),
    // The reservation counts as taken once a line of the request matches it, whichever place in
    // the list it has.
    taken: (reservation) =>
      holds(requestDetail(request.id), ({ parts }) => parts.some((line) => isReservation(line, reservation))),
    refresh: [["requests"], ["stock"]],
    done: () => void tell("Запчасть в резерве"),
    refused: ["here", "Резерв не сохранён"],
  });
  // Sending, recognising and refreshing come from MOVE_STOCK; just the outcome on this form is
  // added here.
  const move = useChange({
    ...MOVE_STOCK,
    done: (_, { toId }) => {
      // The parts now lie in the target, so it becomes the source. The target is cleared because a
      // warehouse can't be moved to itself.
      setSourceId(toId);
      setTargetId(null);
      void tell("Запчасть перемещена");
    },
    refused: ["here", "Перемещение не сохранено"],
  });
  // One change locks the whole form, since a move alters the very stock that a reservation is
  // checked against.
  const busy = reserve.busy || move.busy;

  // Retired warehouses are left out both as sources and as targets. The list is empty until the
  // warehouses are loaded.
  const active = all.data?.filter(({ isActive }) => isActive) ?? [];
  const rows = offeredRows(stock.data ?? [], active);
  // Undefined while no warehouse is chosen or the preset one is not on offer; then neither button
  // is drawn and the quantity has no upper limit.
  const row = rows.find(({ warehouse }) => warehouse.id === sourceId);
  // What the request already holds there counts as well: with 0 free and 2 held by this request, 2
  // can be reserved.
  const limit = row ? reservableFrom(row, request.parts) : 0;
  // Text that gives no number counts as Infinity, which is above any limit, so the button stays
  // off.
  const mayReserve = useRule(form, ({ quantity }) => (typedQuantity(quantity) ?? Infinity) <= limit);
  // A move takes free parts alone. With 0 free and 2 held for the request, 2 may be reserved but
  // not moved.
  const mayMove = useRule(form, ({ quantity }) => {
    return (typedQuantity(quantity) ?? Infinity) <= (row?.available ?? 0);
  });
  // Here an unreadable quantity counts as zero, unlike above: there is nothing to ask prices for
  // until a number is typed.
  const shortage = useRule(form, ({ quantity }) =>
    requestPartShortage(typedQuantity(quantity) ?? 0, rows, ownStockLine(part.id, request.parts)),
  );
  // Read at the press, so that what is sent is what stands in the field at that moment.
  const quantityNow = () => typedQuantity(form.get().quantity);

  // The field accepts up to the larger of the two limits, as one quantity serves both buttons and
  // each of them checks its own limit.
  return (
    <>
      <Row label="Запчасть" value={`${part.article} ${part.name}`.trim()} />
      <PrimaryButton secondary title="Выбрать другую запчасть" disabled={busy} onPress={back} />
      <FormField
        of={form}
        name="quantity"
        label={`Количество, ${part.unit}`}
        keyboardType="decimal-pad"
        editable={!busy}
        error={({ quantity }) => quantityError(quantity, row && Math.max(limit, row.available))}
      />
      {(all.isError || stock.isError) && (
        <PrimaryButton
          secondary
          title="Обновить остатки"
          busy={all.isFetching || stock.isFetching}
          onPress={() => {
            // Both are read again even if one failed: the choices below need the two answers.
            all.refetch();
            stock.refetch();
          }}
        />
      )}
      {all.data && stock.data && (
        <>
          <Sources
            rows={rows}
            chosenId={sourceId}
            disabled={busy}
            choose={(id) => {
              // The lot belonged to the former warehouse, and the target may be the very warehouse
              // just chosen, so both start over.
              setSourceId(id);
              setTargetId(null);
              setLotId(null);
            }}
          />
          {row && <Lots of={row} chosenId={lotId} disabled={busy} choose={setLotId} />}
          {row && (
            <PrimaryButton
              title="Зарезервировать под заявку"
              disabled={!mayReserve || busy}
              busy={reserve.busy}
              onPress={() => {
                const quantity = quantityNow();
                // Failures of both changes show in one place, so the other change is cleared
                // before this one runs.
                move.clear();
                if (quantity !== null)
                  reserve.run({ partId: part.id, warehouseId: row.warehouse.id, lotId, quantity });
              }}
            />
          )}
          {row && mayMove && active.length > 1 && (
            <>
              <Targets
                warehouses={active.filter(({ id }) => id !== row.warehouse.id)}
                chosenId={targetId}
                disabled={busy}
                choose={setTargetId}
              />
              <PrimaryButton
                secondary
                title="Переместить"
                disabled={!targetId || busy}
                busy={move.busy}
                onPress={() => {
                  const quantity = quantityNow();
                  if (!targetId || quantity === null) return;
                  // Without a chosen lot the field is left out of the line, whereas a reservation
                  // sends it as null.
                  const line = { partId: part.id, quantity, ...(lotId && { lotId }) };
                  reserve.clear();
                  const note = `Заявка ${request.number}`;
                  move.run({ fromId: row.warehouse.id, toId: targetId, note, lines: [line] });
                }}
              />
            </>
          )}
          {shortage > 0 && (
            <PrimaryButton
              secondary
              title={dots("Запросить цены на недостающее", `${formatNumber(shortage)} ${part.unit}`)}
              disabled={busy}
              onPress={() =>
                router.push({
                  pathname: "/part-quotes/new",
                  params: {
                    requestId: request.id,
                    shortagePartId: part.id,
                    shortageArticle: part.article,
                    shortageQty: String(shortage),
                  },
                })
              }
            />
          )}
        </>
      )}
      <Failure of={[reserve, move]} />
    </>
  );
}

/**
 * The type of the chosen id differs: lots may also be given up by choosing null, while warehouses
 * are always chosen by an id.
 */
interface ChoiceProps<Id> {
  chosenId: string | null;
  disabled: boolean;
  choose(id: Id): void;
}

/**
 * The prop is renamed because the theme's styles are called text as well.
 */
function Label({ text: label }: { text: string }) {
  const { text } = useTheme();
  return <Text style={text.secondary}>{label}</Text>;
}

/**
 * A stock row is known here by its warehouse, whose id becomes the option's id and comes back
 * through choose. Amounts below zero show as 0.
 */
function Sources({ rows, chosenId, disabled, choose }: ChoiceProps<string> & { rows: readonly StockRow[] }) {
  return (
    <>
      <Label text="Свободно на складе" />
      {rows.length === 0 && <Label text="Свободных остатков нет" />}
      <OptionRows
        items={rows.map((row) => ({ ...row, id: row.warehouse.id }))}
        row={({ warehouse: { name, kind }, part: { unit }, available }) => ({
          title: dots(name, WAREHOUSE_KIND_LABELS[kind], `${formatNumber(Math.max(0, available))} ${unit}`),
        })}
        chosenId={chosenId}
        disabled={disabled}
        onPress={({ id }) => choose(id)}
      />
    </>
  );
}

/**
 * Draws nothing for a row without lots. Blocked lots are not offered, so if all are blocked, the
 * choice without a lot is the one that remains.
 */
function Lots({ of: row, chosenId, disabled, choose }: ChoiceProps<string | null> & { of: StockRow }) {
  const { lots = [], part } = row;
  if (lots.length === 0) return null;
  return (
    <>
      <Label text="Партия" />
      <Group gap="sm">
        <OptionRow
          title="Без номера партии"
          selected={chosenId === null}
          disabled={disabled}
          onPress={() => choose(null)}
        />
        {lots
          .filter(({ blocked }) => !blocked)
          .map(({ id, code, quantity }) => (
            <OptionRow
              key={id}
              title={code}
              subtitle={`${formatNumber(quantity)} ${part.unit}`}
              selected={id === chosenId}
              disabled={disabled}
              onPress={() => choose(id)}
            />
          ))}
      </Group>
    </>
  );
}

/**
 * The caller has already taken out the source warehouse and the inactive ones.
 */
interface TargetsProps extends ChoiceProps<string> {
  warehouses: readonly Warehouse[];
}

function Targets({ warehouses: targets, chosenId, disabled, choose }: TargetsProps) {
  return (
    <>
      <Label text="Куда переместить" />
      <OptionRows
        items={targets}
        row={({ name }) => ({ title: name })}
        chosenId={chosenId}
        disabled={disabled}
        onPress={({ id }) => choose(id)}
      />
    </>
  );
}
