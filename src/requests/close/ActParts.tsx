/*
 * Edits the paid parts of a closing act: those already on the request and lines added by hand or
 * from the catalogue. Typed texts live in the form store under names made by textName, while
 * removals, added lines and chosen lots belong to the parent and come back through onEdit and
 * onLots as whole new values. A new part or line first gets its texts in the form, and its card
 * reads and checks them from there.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { Text } from "react-native";
import type { StockRow } from "@/model/parts/stockRecords";
import type { RequestPart } from "@/model/requests/requestDetail";
import { formatNumber } from "@/model/text/numbers";
import { PartLookup } from "@/stock/PartLookup";
import { stockRows } from "@/stock/queries";
import { Card } from "@/ui/Card";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import {
  type CloseTexts,
  type LotChoices,
  type NewLine,
  newLineErrors,
  newLineTexts,
  newParts,
  type PartEdits,
  partTexts,
  priceError,
  quantityError,
  textName,
} from "./closeForm";
import { PartLots } from "./PartLots";

interface Props {
  form: FormStore;
  parts: readonly RequestPart[];
  /**
   * The ids of removed parts and the lines added. Each onEdit call replaces both, so a handler
   * that changes one must pass the other along.
   */
  edits: PartEdits;
  onEdit(edits: PartEdits): void;
  /**
   * Keyed by part id. A missing entry means that nothing was chosen here and the part's own lotId
   * applies.
   */
  lots: LotChoices;
  onLots(lots: LotChoices): void;
}

/** The parts that the customer pays for. */
export function ActParts({ form, parts, edits, onEdit, lots, onLots }: Props) {
  const { removed, added } = edits;
  // Stock rows are needed only for choosing a lot, which is offered for stock parts that are not
  // issued yet; with none of those the query stays off.
  const fromStock = parts.some(({ source, issuedAt }) => source === "STOCK" && !issuedAt);
  const { data: stock = [] } = useQuery({ ...stockRows(), enabled: fromStock });
  const [searches, setSearches] = useState(false);

  // A part that others have added meanwhile joins the form with its own price.
  useEffect(() => {
    // The form is read when the effect runs, and newParts picks the parts to be filled in. Parts
    // that it leaves out are not refilled when the list changes.
    const joining = newParts(form.get(), parts);
    if (joining.length > 0) form.fill(partTexts(joining));
  }, [form, parts]);

  // The name is given only for a catalogue pick; a line added by hand is filled without one.
  const add = (line: Omit<NewLine, "key">, name?: string) => {
    // This key names the line's fields in the form and also serves as its React key.
    const key = `n${Date.now()}`;
    // The texts are filled before the line is added, so the card's fields have their values when
    // it first renders.
    form.fill(newLineTexts(key, name));
    onEdit({ removed, added: [...added, { key, ...line }] });
  };

  return (
    <Group gap="lg">
      {parts
        .filter(({ id }) => !removed.includes(id))
        .map((part) => (
          <PartCard
            key={part.id}
            form={form}
            part={part}
            stock={stock}
            lot={lots[part.id] === undefined ? (part.lotId ?? null) : lots[part.id]!}
            onLot={(lot) => onLots({ ...lots, [part.id]: lot })}
            remove={() => onEdit({ added, removed: [...removed, part.id] })}
          />
        ))}
      <Lines
        of={[
          removed.length > 0 && {
            text: `Вернуть убранные (${removed.length})`,
            // Removing a part only records its id and leaves its texts in the form, so the
            // restored cards show what was typed before.
            press: () => onEdit({ added, removed: [] }),
          },
        ]}
      />
      {added.map((line) => (
        <AddedCard
          key={line.key}
          form={form}
          line={line}
          remove={() => onEdit({ removed, added: added.filter((other) => other !== line) })}
        />
      ))}
      {searches ? (
        <PartLookup
          onPick={({ id, name, article, unit }) => {
            // The name goes in twice: with the id in `catalog` as a record of what was picked, and
            // as the starting text of a field that can still be edited.
            add({ article, unit, catalog: { id, name } }, name);
            setSearches(false);
          }}
          onClose={() => setSearches(false)}
        />
      ) : (
        <SideBySide buttons>
          <PrimaryButton secondary title="+ Из справочника" onPress={() => setSearches(true)} />
          <PrimaryButton secondary title="+ Запчасть" onPress={() => add({ article: "", unit: "шт" })} />
        </SideBySide>
      )}
    </Group>
  );
}

interface PartCardProps {
  form: FormStore;
  part: RequestPart;
  stock: readonly StockRow[];
  /**
   * Already resolved by ActParts: an entry in `lots` wins even when it is null, and only a missing
   * one falls back to the part's lotId.
   */
  lot: string | null;
  onLot(lot: string | null): void;
  remove(): void;
}

/**
 * A part that was issued from stock keeps its quantity: the quantity field, the lots and the
 * removal are left out, and only the price can change.
 */
function PartCard({ form, part, stock, lot, onLot, remove }: PartCardProps) {
  const { text } = useTheme();
  // The price hint depends on two of these: it appears when unitPrice is null but suggestedPrice
  // is not. A suggested price of 0 still counts, as the test is for null.
  const { id, name, article, quantity, unit, unitPrice, suggestedPrice, source, issuedAt } = part;
  // A part that has just joined has no texts until the effect in ActParts has filled them, so its
  // card waits. The test is for undefined because an empty price is a valid text and must not hide
  // the card.
  const isFilled = useRule(form, (texts) => texts[textName.price(id)] !== undefined);
  if (!isFilled) return null;
  return (
    <Card>
      <Group>
        <Text style={text.heading}>{name}</Text>
        {article && <Text style={text.mono}>{article}</Text>}
      </Group>
      {issuedAt && (
        <Text style={text.secondary}>
          {`Списано со склада: ${formatNumber(quantity)} ${unit} — меняется только цена`}
        </Text>
      )}
      <SideBySide>
        {!issuedAt && (
          <QuantityField
            form={form}
            id={id}
            unit={unit}
            error={(texts) => quantityError(texts[textName.quantity(id)], quantity)}
          />
        )}
        <PriceField
          form={form}
          id={id}
          error={(texts) => priceError(texts[textName.price(id)])}
          hint={unitPrice === null && suggestedPrice !== null ? "из справочника — проверьте" : undefined}
        />
      </SideBySide>
      {!issuedAt && source === "STOCK" && (
        <PartLots part={part} stock={stock} chosen={lot} onChoose={onLot} />
      )}
      {!issuedAt && <Lines of={[{ text: "Убрать из акта", tone: "crit", press: remove }]} />}
    </Card>
  );
}

/**
 * newLineErrors judges the whole line, and each field shows only its own part of the result.
 */
function AddedCard({ form, line, remove }: { form: FormStore; line: NewLine; remove(): void }) {
  return (
    <Card>
      <FormField
        of={form}
        name={textName.name(line.key)}
        label="Новая запчасть"
        maxLength={200}
        error={(texts) => newLineErrors(texts, line).name}
      />
      <SideBySide>
        <QuantityField
          form={form}
          id={line.key}
          unit={line.unit}
          error={(texts) => newLineErrors(texts, line).quantity}
        />
        <PriceField form={form} id={line.key} error={(texts) => newLineErrors(texts, line).price} />
      </SideBySide>
      <Lines of={[{ text: "Убрать", tone: "crit", press: remove }]} />
    </Card>
  );
}

/**
 * `id` is a part's id or an added line's key, so both kinds of card share these fields. `error`
 * receives the texts of the whole form and has to pick out the one it judges.
 */
interface FieldProps {
  form: FormStore;
  id: string;
  error(texts: CloseTexts): string | undefined;
}

const QuantityField = ({ form, id, unit, error }: FieldProps & { unit: string }) => (
  <FormField
    of={form}
    name={textName.quantity(id)}
    label={`Кол-во, ${unit}`}
    keyboardType="decimal-pad"
    error={error}
  />
);

const PriceField = ({ form, id, hint, error }: FieldProps & { hint?: string }) => (
  <FormField
    of={form}
    name={textName.price(id)}
    label="Цена за ед., ₽"
    placeholder="без цены"
    keyboardType="decimal-pad"
    hint={hint}
    error={error}
  />
);
