/*
 * Keeps the list of spent parts in a report and the three ways to extend it: a blank row, a
 * catalog search and the stock in the engineer's vans. Every way ends in the same add function,
 * which appends a row with a fresh key to the store. The list itself follows only the row keys,
 * and each row component reads its own values by key. Whether the search and the van list are open
 * is local state and is not part of the report.
 */
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import type { VehicleStockRow } from "@/model/parts/stockRecords";
import { withComma } from "@/model/text/decimals";
import { PartLookup } from "@/stock/PartLookup";
import { useVehicleStock } from "@/stock/useVehicleStock";
import { Group } from "@/ui/Group";
import { usePressedPlace } from "@/ui/inSight";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { Tap } from "@/ui/Tap";
import { radius, spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";
import { useRule } from "@/ui/useRule";
import { PartRow } from "./PartRow";
import { emptyPart, newKey, partFromCatalog, partFromVehicle } from "./partRows";
import type { CompletePartRow } from "./reportDraft";
import type { ReportStore } from "./reportFields";

interface Props {
  form: ReportStore;
  /** The request came with a list of parts. */
  hasPlanned: boolean;
}

/** The parts that went into the work: planned, typed, from the catalog or out of the engineer's van. */
export function SpentParts({ form, hasPlanned }: Props) {
  const { text } = useTheme();
  // Undefined until loaded. The rows then get no stock and leave out their van notes, and the
  // button for the van list is not shown.
  const { data: stock } = useVehicleStock().stock;
  const [searches, setSearches] = useState(false);
  const [showsVan, setShowsVan] = useState(false);
  // Typing in a row leaves its key alone, so this string changes only when rows are added, removed
  // or reordered. Keys "a" and "b" become "a\nb", which means a key must not contain a line break.
  const keys = useRule(form, ({ parts }) => parts.map(({ key }) => key).join("\n"));
  // An empty string would split into one blank key and draw a row for a part that doesn't exist.
  const rows = keys ? keys.split("\n") : [];
  // Only what can still be taken is offered here. The rows above get the full stock, including
  // entries at zero or below, because a part already taken may have used up the rest.
  const inVan = stock?.rows.filter(({ available }) => available > 0) ?? [];

  // Reads the parts at the moment of the press and hands them to newKey along with the origin
  // letter, so the key is made with the current rows in view. The new row goes last.
  const add = (origin: "p" | "c" | "v", make: (key: string) => CompletePartRow) => {
    const { parts } = form.get();
    form.fill({ parts: [...parts, make(newKey(origin, parts))] });
  };
  return (
    <View {...usePressedPlace()} style={styles.section}>
      <Text style={text.label}>Израсходованные запчасти</Text>
      {hasPlanned && (
        <Text style={text.caption}>Список из заявки — уберите лишнее и поправьте количество</Text>
      )}
      {rows.map((key) => (
        <PartRow key={key} form={form} rowKey={key} stock={stock?.rows} />
      ))}
      <PrimaryButton
        secondary
        title={rows.length > 0 ? "Ещё запчасть" : "Добавить запчасть"}
        onPress={() => add("p", emptyPart)}
      />
      {searches && (
        <PartLookup
          onPick={(part) => {
            add("c", (key) => partFromCatalog(part, key));
            setSearches(false);
          }}
          onClose={() => setSearches(false)}
        />
      )}
      <SideBySide buttons>
        {!searches && (
          <PrimaryButton secondary title="Найти в справочнике" onPress={() => setSearches(true)} />
        )}
        {inVan.length > 0 && (
          <PrimaryButton
            secondary
            title={showsVan ? "Скрыть склад в машине" : "Из машины"}
            onPress={() => setShowsVan(!showsVan)}
          />
        )}
      </SideBySide>
      <Group gap="sm">
        {showsVan &&
          inVan.map((row) => (
            <InVan
              key={`${row.warehouse.id} ${row.part.id}`}
              row={row}
              take={() => {
                // Taking a part closes the list, so a second one needs the list opened again.
                add("v", (key) => partFromVehicle(row, key));
                setShowsVan(false);
              }}
            />
          ))}
      </Group>
      {rows.length === 0 && <Text style={text.caption}>Если запчасти не расходовались, оставьте пустым</Text>}
    </View>
  );
}

/**
 * One stock row to press. With large text the name and the amount are stacked; otherwise they
 * share a line and the name takes the free width.
 */
function InVan({ row: { part, available }, take }: { row: VehicleStockRow; take(): void }) {
  const { colors, text } = useTheme();
  const isLarge = useLargeText();
  const paint = { borderColor: colors.iron, backgroundColor: colors.steel };
  return (
    <Tap onPress={take} style={[styles.inVan, !isLarge && styles.row, paint]}>
      <View style={!isLarge && styles.name}>
        <Text style={text.body}>{part.name}</Text>
        <Text style={text.caption}>{part.article}</Text>
      </View>
      <Text style={text.mono}>
        {withComma(available)} {part.unit}
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  section: { gap: spacing.lg, paddingTop: spacing.sm },
  inVan: {
    minHeight: TAP_SIZE,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  row: { flexDirection: "row", alignItems: "center", gap: spacing.md },
  name: { flex: 1 },
});
