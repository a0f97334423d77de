/*
 * Lists the lots of one part for choosing, or draws nothing. The choice is kept by the parent:
 * `chosen` comes in, a press goes out through `onChoose`, and this component holds no state.
 */
import { Text } from "react-native";
import type { StockRow } from "@/model/parts/stockRecords";
import type { RequestPart } from "@/model/requests/requestDetail";
import { withComma } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { useTheme } from "@/ui/theme";

interface Props {
  part: RequestPart;
  stock: readonly StockRow[];
  /** The lot's id; null: without one. */
  chosen: string | null;
  /**
   * Null is a choice as well, made by the row without a lot number.
   */
  onChoose(lotId: string | null): void;
}

/** Which lot a part comes from, where its warehouse keeps lots. */
export function PartLots({ part, stock, chosen, onChoose }: Props) {
  const { text } = useTheme();
  // Both ids must match, because stock of one part can lie in several warehouses.
  const row = stock.find(
    ({ part: { id }, warehouse }) => id === part.partId && warehouse.id === part.warehouseId,
  );
  // Covers a missing stock row, a row without lots and an empty list alike.
  if (!row?.lots?.length) return null;
  return (
    <Group gap="sm">
      <Text style={text.secondary}>Партия</Text>
      <OptionRow title="Без номера партии" selected={!chosen} onPress={() => onChoose(null)} />
      {row.lots.map(({ id, code, quantity, blocked }) =>
        blocked ? (
          <Text key={id} style={text.secondary}>
            {dots(code, "заблокирована")}
          </Text>
        ) : (
          <OptionRow
            key={id}
            title={code}
            subtitle={withComma(quantity)}
            selected={chosen === id}
            onPress={() => onChoose(id)}
          />
        ),
      )}
    </Group>
  );
}
