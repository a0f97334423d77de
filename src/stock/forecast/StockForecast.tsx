/*
 * Shows the parts that planned repairs will lack within a chosen number of days, with each
 * affected repair and its ways of supply. The top component holds the period, the open options and
 * the transfer, and passes them down through the forecast, its items, their repairs and the
 * options. Choosing a warehouse option sends its data back up, where the transfer form takes the
 * place of the list. Other choices lead to price requests, existing orders or the request itself.
 * Without the right to edit, the forecast and its options can still be read.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { ForecastItem, ForecastRepair, SupplyOption } from "@/model/parts/stockForecast";
import { requestPath } from "@/model/requests/requestLinks";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { Chip } from "@/ui/Chip";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { LedTo } from "@/ui/LedTo";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { spacing } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useOneOpen } from "@/ui/useOneOpen";
import { MOVE_STOCK } from "../moveStock";
import { stockForecast } from "../queries";
import { ForecastTransfer, type TransferStart } from "./ForecastTransfer";
import { HORIZONS, type Horizon, itemLines, optionText } from "./forecastRules";
import { ReserveQueue } from "./ReserveQueue";

/** What planned repairs will lack, and what could cover it. A transfer is made in its place. */
export function StockForecast({ editable }: { editable: boolean }) {
  // The period is part of the query, so another choice loads another forecast.
  const [days, setDays] = useState<Horizon>(30);
  // Null shows the list; a value shows the form in its place.
  const [transfer, setTransfer] = useState<TransferStart | null>(null);
  // Kept here, so that they are still open after a transfer.
  const options = useOneOpen();
  // Kept here: a move whose form was closed without an answer must not be offered as if it had not been made.
  const move = useChange({
    ...MOVE_STOCK,
    refused: "here",
    // The answer may come after the user has closed this form and opened another. Only a form with
    // the same source and part is closed; one for a different part stays. The first line is enough
    // to compare, as the form sends just one.
    done: (_, { fromId, lines }) =>
      setTransfer((shown) => (shown?.fromId === fromId && shown.partId === lines[0]?.partId ? null : shown)),
  });
  // The change outlives its form, so the outcome of an earlier move is cleared before the form for
  // a new one appears.
  const start = (from: TransferStart) => {
    move.clear();
    setTransfer(from);
  };
  return (
    <Fold title="Прогноз дефицита запчастей">
      {transfer ? (
        // The list whose place it takes may have been much longer.
        <LedTo>
          <ForecastTransfer start={transfer} move={move} close={() => setTransfer(null)} />
        </LedTo>
      ) : (
        <>
          <View role="radiogroup" style={styles.horizons}>
            {HORIZONS.map((horizon) => (
              <Chip
                key={horizon}
                role="radio"
                label={`${horizon} дн.`}
                selected={horizon === days}
                onPress={() => setDays(horizon)}
              />
            ))}
          </View>
          <Forecast days={days} move={editable ? start : null} options={options} />
        </>
      )}
    </Fold>
  );
}

/** Opens a transfer; nothing for those who only look. */
type Move = ((start: TransferStart) => void) | null;

/**
 * Each item gets the same options object, which is what makes opening a repair under one part
 * close that under another.
 */
function Forecast({ days, move, options }: Omit<ItemProps, "item">) {
  const forecast = useQuery(stockForecast(days));
  return (
    <Loaded of={forecast} wait="Считаем потребность…" retry="Повторить загрузку">
      {({ items }) =>
        items.length > 0 ? (
          items.map((item) => <Item key={item.key} item={item} days={days} move={move} options={options} />)
        ) : (
          <Lines of={["На этот период дефицита по запланированным ремонтам нет."]} />
        )
      }
    </Loaded>
  );
}

interface ItemProps {
  item: ForecastItem;
  days: Horizon;
  /**
   * Null also hides reserving, price requests and requests for an analogue, not only transfers, so
   * it serves as the sign of a read-only view.
   */
  move: Move;
  /** One repair shows its options at a time. */
  options: ReturnType<typeof useOneOpen>;
}

/**
 * Reserving needs a part id and a queue; an item that lacks either shows only its shortage and
 * repairs.
 */
function Item({ item, days, move, options }: ItemProps) {
  const { key, partId, article, name, unit, queue, repairs } = item;
  // These keys become route parameters of the price request, so renaming them here would break
  // what that screen reads. The part id is added below only if there is one.
  const short = { shortageArticle: article, shortageName: name, shortageUnit: unit };
  return (
    <Section title={dots(article, name)}>
      <Lines of={itemLines(item)} />
      {move && partId && queue && <ReserveQueue days={days} partId={partId} unit={unit} queue={queue} />}
      <Entries of={repairs}>
        {(repair) => {
          // The same repair can wait for several parts, so its id alone would open it under each
          // of them. Repair 7 under items a and b gives "a/7" and "b/7".
          const place = `${key}/${repair.id}`;
          return (
            <Repair
              repair={repair}
              unit={unit}
              short={partId ? { ...short, shortagePartId: partId } : short}
              move={move}
              isOpen={options.isOpen(place)}
              toggle={() => options.toggle(place)}
            />
          );
        }}
      </Entries>
    </Section>
  );
}

interface RepairProps {
  repair: ForecastRepair;
  unit: string;
  /** The part, as a price request is told of it. */
  short: Record<string, string>;
  move: Move;
  /**
   * Held by the parent and not by the row, since opening one repair has to close another.
   */
  isOpen: boolean;
  toggle(): void;
}

/** Asks suppliers for what a repair lacks. */
const askForPrices = ({ id, shortage, on }: ForecastRepair, short: Record<string, string>) =>
  router.push({
    pathname: "/part-quotes/new",
    params: { requestId: id, ...short, shortageQty: String(shortage), shortageDate: on },
  });

function Repair({ repair, unit, short, move, isOpen, toggle }: RepairProps) {
  // A repair may come without options; the empty default then hides the button that would open
  // them.
  const { id, number, title, on, shortage, options = [] } = repair;
  return (
    <>
      <OptionRow title={dots(number, title)} onPress={() => router.push(requestPath(id))} />
      <Lines of={[{ text: dots(formatDate(on), `${formatNumber(shortage)} ${unit}`), kind: "caption" }]} />
      <SideBySide buttons>
        {move && (
          <PrimaryButton secondary title="Запросить цены" onPress={() => askForPrices(repair, short)} />
        )}
        {options.length > 0 && <PrimaryButton secondary title="Варианты снабжения" onPress={toggle} />}
      </SideBySide>
      {isOpen && (
        <Entries of={options} by={(_, place) => place}>
          {(option) => <Option option={option} repair={repair} unit={unit} move={move} />}
        </Entries>
      )}
    </>
  );
}

/**
 * The whole repair is passed and not just its id, because its shortage bounds a transfer and its
 * date and shortage go into a price request.
 */
interface OptionProps extends Pick<RepairProps, "repair" | "unit" | "move"> {
  option: SupplyOption;
}

/**
 * An ORDER links to its quote even in a read-only view. STOCK offers a transfer, and every other
 * kind falls through to a price request for an analogue, so a kind added later would land there
 * too. That request carries the option's own part id and article in place of those of the missing
 * part, while the quantity and date remain the repair's.
 */
function Option({ option, repair, unit, move }: OptionProps) {
  // The transfer starts with the smaller of stock and shortage: 10 in the warehouse against 4
  // lacking suggests 4, while 3 against 4 suggests 3.
  return (
    <>
      {option.kind === "ORDER" && (
        <OptionRow
          title={dots(`Заказ ${option.number}`, formatDate(option.on))}
          onPress={() => router.push(`/part-quotes/${option.quoteId}`)}
        />
      )}
      <Lines of={[{ text: optionText(option, unit, repair), kind: "caption" }]} />
      {move && option.kind === "STOCK" && (
        <PrimaryButton
          secondary
          title="Открыть перемещение"
          onPress={() =>
            move({
              fromId: option.warehouseId,
              from: option.warehouse,
              partId: option.partId,
              quantity: Math.min(option.quantity, repair.shortage),
            })
          }
        />
      )}
      {move && option.kind !== "ORDER" && option.kind !== "STOCK" && (
        <PrimaryButton
          secondary
          title="Запросить цены на аналог"
          onPress={() =>
            askForPrices(repair, { shortagePartId: option.partId, shortageArticle: option.article })
          }
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  horizons: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
});
