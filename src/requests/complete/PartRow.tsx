/*
 * Edits one spent part and relates it to the stock in the engineer's vans. The row is found in the
 * report store by its key, and each rule reads just the value it draws, so the component keeps no
 * copy of the row. Once the stock is known, notes above the fields warn of a shortfall, offer a
 * matching stock row, and list the lots of the stock row already linked. Changes are written back
 * as a new parts array in which the other rows stay as they were.
 */
import { Text } from "react-native";
import type { VehicleStockRow } from "@/model/parts/stockRecords";
import { withComma } from "@/model/text/decimals";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RowFrame } from "@/ui/RowFrame";
import { useTheme } from "@/ui/theme";
import { linkedStock, takeFromVehicle, UNITS, vehicleMatch, vehicleShortfall } from "./partRows";
import { changeRow, partTexts, type ReportStore, useRowRule } from "./reportFields";

interface Props {
  form: ReportStore;
  rowKey: string;
  /** What the engineer has in his vans; nothing until it is known. */
  stock: readonly VehicleStockRow[] | undefined;
}

const UNIT_CHOICES = UNITS.map((unit) => ({ value: unit, label: unit }));

/** One line of the spent parts. */
export function PartRow({ form, rowKey, stock }: Props) {
  // Bound to the row's key and not to its position, so the fields stay with their part when a row
  // above is removed.
  const texts = partTexts(form, rowKey);
  // The title falls back in order: the van note, then the warehouse of the reserve, then the
  // position. The place counts from zero, so the first row without either reads "Позиция 1".
  const origin = useRowRule(
    form,
    rowKey,
    ({ vehicleNote, plannedWarehouse }, place) =>
      vehicleNote ?? (plannedWarehouse ? `Резерв · ${plannedWarehouse}` : `Позиция ${place + 1}`),
  );
  return (
    <RowFrame
      title={origin ?? undefined}
      remove={() => form.fill({ parts: form.get().parts.filter(({ key }) => key !== rowKey) })}
    >
      {stock && <VanNotes form={form} rowKey={rowKey} stock={stock} />}
      <FormField
        of={texts}
        name="name"
        label="Наименование"
        accessibilityLabel="Наименование запчасти"
        placeholder="Фильтр масляный"
      />
      <FormField
        of={texts}
        name="article"
        label="Артикул — если известен"
        accessibilityLabel="Артикул запчасти"
        placeholder="1R-0750"
      />
      <Group gap="sm">
        <FormField
          of={texts}
          name="quantity"
          label="Количество и единица"
          accessibilityLabel="Количество"
          placeholder="1"
          keyboardType="decimal-pad"
        />
        <FormChoice snug of={texts} name="unit" spoken="Единица" options={UNIT_CHOICES} />
      </Group>
    </RowFrame>
  );
}

/** How the row stands to the van: it takes more than there is, could be taken from there, or comes from a lot. */
function VanNotes({ form, rowKey, stock }: Props & { stock: readonly VehicleStockRow[] }) {
  const { colors, text } = useTheme();
  const shortfall = useRowRule(form, rowKey, (row) => vehicleShortfall(row, stock));
  // The rule gives the index in stock and not the row object, a plain number that compares by
  // value. Index 0 is a valid match, which is why the result is tested against null below and not
  // for truthiness.
  const match = useRowRule(form, rowKey, (row) => {
    const found = vehicleMatch(row, stock);
    return found && stock.indexOf(found);
  });
  // Kept apart from the match above: that one is an offer to take from the van, this one is the
  // stock row the part is already tied to, and only its lots are listed.
  const linked = useRowRule(form, rowKey, (row) => {
    const found = linkedStock(row, stock);
    return found ? stock.indexOf(found) : null;
  });
  const unit = useRowRule(form, rowKey, (row) => row.unit);
  // Also used by the lot list: pressing the chosen lot sets lotId to undefined, pressing another
  // replaces it.
  const chosenLot = useRowRule(form, rowKey, (row) => row.lotId);
  const offered = match === null ? undefined : stock[match];
  const lots = linked === null ? [] : (stock[linked]?.lots ?? []);

  // Reads the parts when pressed and not when drawn, so edits made to other rows in between are
  // kept.
  const take = (from: VehicleStockRow) =>
    form.fill({
      parts: form.get().parts.map((row) => (row.key === rowKey ? takeFromVehicle(row, from) : row)),
    });
  return (
    <>
      {shortfall !== null && (
        <Text style={[text.secondary, { color: colors.warn }]}>
          {`В машине меньше на ${withComma(shortfall)} ${unit}: остаток уйдёт в минус. Взяли со склада заказчика или купили — добавьте отдельной строкой`}
        </Text>
      )}
      {offered && (
        <PrimaryButton
          secondary
          title={`Взять из машины · в наличии ${withComma(offered.available)} ${offered.part.unit}`}
          onPress={() => take(offered)}
        />
      )}
      <Group gap="sm">
        {lots
          // One that was blocked after it was chosen can still be given up.
          .filter(({ id, blocked }) => !blocked || id === chosenLot)
          .map(({ id, code, quantity }) => (
            <OptionRow
              key={id}
              title={`Партия ${code} · ${quantity} ${unit}`}
              selected={id === chosenLot}
              onPress={() =>
                form.fill(changeRow(form.get(), rowKey, { lotId: id === chosenLot ? undefined : id }))
              }
            />
          ))}
      </Group>
    </>
  );
}
