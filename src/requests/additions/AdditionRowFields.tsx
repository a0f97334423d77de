/*
 * Draws one editable row of an addition and keeps what is typed in the row's own store. The kind
 * picks which texts are shown: work gets hours and a rate, a part gets a quantity and a price, and
 * the price half appears only if the user enters prices. A pick from a catalog fills several texts
 * in one step and then closes the search. Whether a search is open is held by the parent, per
 * kind, so the row can only ask for it to be flipped.
 */
import { StyleSheet, View } from "react-native";
import { NOT_BELOW_ZERO, numberError, withComma } from "@/model/text/decimals";
import { PartLookup } from "@/stock/PartLookup";
import { WorkTypePicker } from "@/stock/WorkTypePicker";
import { Choice } from "@/ui/Choice";
import { FormField } from "@/ui/FormField";
import type { FormStore, Store } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { RowFrame } from "@/ui/RowFrame";
import { spacing } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";
import { useRule } from "@/ui/useRule";
import { type AdditionRow, type Pricing, priceLabel } from "./additionForm";

interface Props {
  row: Store<AdditionRow>;
  /** Maker and model. */
  machine: string;
  pricing: Pricing;
  /** Whether the row's search in the catalog of its kind is open. */
  searches: Record<AdditionRow["kind"], boolean>;
  /**
   * Called both to open and to close, so the owner has to flip the flag of the given kind rather
   * than set it.
   */
  onSearch(kind: AdditionRow["kind"]): void;
  remove(): void;
}

const KINDS = [
  { value: "WORK", label: "Работа" },
  { value: "PART", label: "Запчасть" },
] as const;

/** One work or part of an addition. */
export function AdditionRowFields({ row, machine, pricing, searches, onSearch, remove }: Props) {
  // The same store as `row`, seen through a narrower type so that the field can bind to a text by
  // its name; nothing is copied.
  const texts: FormStore<"name"> = row;
  const kind = useRule(row, (typed) => typed.kind);
  const isWork = kind === "WORK";
  // Null for a part typed by hand. Typing in the name clears `partId`, so the line under the field
  // then goes back from the article to the offer to search.
  const catalogArticle = useRule(row, ({ partId, article }) => (partId ? article : null));
  const toggle = () => onSearch(kind);
  return (
    <RowFrame>
      <Choice
        spoken="Что в строке"
        value={kind}
        options={KINDS}
        onChange={(next) => row.fill({ kind: next })}
      />
      <Group>
        <FormField
          of={texts}
          name="name"
          label={isWork ? "Что сделать" : "Запчасть"}
          // Under another name it is no longer the part from the catalog.
          onChangeText={() => row.fill({ partId: null })}
        />
        {!searches[kind] && (
          <Lines
            of={[
              {
                text: isWork
                  ? "Из типовых работ"
                  : catalogArticle === null
                    ? "Найти в справочнике"
                    : `Из справочника · ${catalogArticle}`,
                press: toggle,
              },
            ]}
          />
        )}
      </Group>
      {searches[kind] && isWork && (
        <WorkTypePicker
          machine={machine}
          onPick={({ name, hours }) => {
            // The row holds texts, so the number of hours is written with a comma, as a user would
            // type it, and is parsed again when the lines are built.
            row.fill({ name, hours: withComma(hours) });
            toggle();
          }}
          onClose={toggle}
        />
      )}
      {searches[kind] && !isWork && (
        <PartLookup
          onPick={({ id, name, article, unit }) => {
            // The id goes in together with the name it belongs to. Unit and article have no fields
            // of their own in this row, so for a part this pick is what changes them here.
            row.fill({ name, article, unit, partId: id });
            toggle();
          }}
          onClose={toggle}
        />
      )}
      <Amounts key={kind} row={row} isWork={isWork} pricing={pricing} />
      <Lines of={[{ text: "Убрать строку", tone: "crit", press: remove }]} />
    </RowFrame>
  );
}

/**
 * Mounted with the kind as its key, so a switch between work and part mounts new fields instead of
 * rebinding the old ones to other names. The texts themselves stay in the row and are there again
 * after switching back.
 */
function Amounts({ row, isWork, pricing }: Pick<Props, "row" | "pricing"> & { isWork: boolean }) {
  const texts: FormStore<"hours" | "rate" | "quantity" | "price"> = row;
  const isLarge = useLargeText();
  // For "WORK" the pair is hours and rate, for "PART" quantity and price. The amount must be above
  // zero, while a price may be zero, which is why the two fields check by different rules.
  const [amount, price] = isWork ? (["hours", "rate"] as const) : (["quantity", "price"] as const);
  const label = useRule(row, ({ fromReport }) => priceLabel(fromReport, pricing.vatRate));
  return (
    <View style={isLarge ? styles.column : styles.pair}>
      <View style={!isLarge && styles.half}>
        <FormField
          of={texts}
          name={amount}
          label={isWork ? "Часы" : "Кол-во"}
          keyboardType="decimal-pad"
          error={(typed) => numberError(typed[amount], { positive: true })}
        />
      </View>
      {pricing.entersPrices && (
        <View style={!isLarge && styles.price}>
          <FormField
            of={texts}
            name={price}
            label={isWork ? "Ставка, ₽/ч" : label}
            keyboardType="decimal-pad"
            error={(typed) => numberError(typed[price], NOT_BELOW_ZERO)}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  // The labels may take two lines; the fields stand in one.
  pair: { flexDirection: "row", alignItems: "flex-end", gap: spacing.md },
  column: { gap: spacing.lg },
  half: { flex: 1 },
  price: { flex: 2 },
});
