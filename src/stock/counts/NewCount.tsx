/*
 * Starts a count sheet in up to three steps: search a part, press a position, and choose what to
 * count if the position has lots. The parent holds the typed text, and the request goes out for
 * its rested copy. Positions and choices use the same start, so while one is running the buttons
 * of both are disabled.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text, View } from "react-native";
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { StockCellCount } from "@/model/parts/cellCounts";
import type { StockRow } from "@/model/parts/stockRecords";
import { dots } from "@/model/text/texts";
import { Field } from "@/ui/Field";
import { Group } from "@/ui/Group";
import { useSearchPlace, useSeen } from "@/ui/inSight";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { useRested } from "@/ui/useRested";
import { countChoices, positionTitle } from "./countRules";
import { useCountStart } from "./useCountChange";

/**
 * The search is part of the query's key, so each text keeps its own answer and a late one cannot
 * land under another text.
 */
const positions = (search: string) =>
  read<StockRow[]>(["stock", "cell-count-positions", search], at("stock"), { query: { search } });

interface Props {
  typed: string;
  onType(text: string): void;
  started(sheet: StockCellCount): void;
}

/** Finds the part to count and its warehouse. */
export function NewCount({ typed, onType, started }: Props) {
  const [chosen, setChosen] = useState<StockRow | null>(null);
  const [presses, setPresses] = useState(0);
  const search = useRested(typed);
  // An empty search sends nothing, and the same check hides the results below.
  const found = useQuery({ ...positions(search), enabled: search !== "" });
  const start = useCountStart(started);
  const choose = (row: StockRow) => {
    // Missing and empty lots are treated alike: there is nothing to choose, so the count starts at
    // once for the whole position.
    if (!row.lots?.length) return start.run({ part: row.part, warehouse: row.warehouse });
    setChosen(row);
    // Counts up even when the same row is pressed again. Setting the same row alone would change
    // no state, and the choices would not be brought into sight a second time.
    setPresses(presses + 1);
  };
  return (
    <Section title="Новый пересчёт">
      <Field
        {...useSearchPlace()}
        label="Артикул или название детали"
        value={typed}
        onChangeText={(text) => {
          onType(text);
          // New text may bring other rows, so the choices of the old position must not stay below
          // them.
          setChosen(null);
        }}
        maxLength={100}
        autoCapitalize="none"
        autoCorrect={false}
      />
      {search !== "" && (
        <Loaded
          of={found}
          wait={<Spinner />}
          retryTells
          retry="Повторить поиск"
          empty={<Lines of={[{ text: "Позиции не найдены", kind: "secondary" }]} />}
        >
          {(rows) => <Positions key={search} rows={rows} disabled={start.busy} choose={choose} />}
        </Loaded>
      )}
      {chosen && <Choices row={chosen} presses={presses} start={start} />}
    </Section>
  );
}

const PAGE = 30;

interface PositionsProps {
  rows: readonly StockRow[];
  disabled: boolean;
  choose(row: StockRow): void;
}

/** One letter finds thousands. */
function Positions({ rows, disabled, choose }: PositionsProps) {
  // The parent's key is the search, so a new search starts again from one page. With 70 rows the
  // list shows 30, then 60, then all, and the button goes once 90 is above 70.
  const [shown, setShown] = useState(PAGE);
  return (
    <Group gap="sm">
      {rows.slice(0, shown).map((row) => (
        <OptionRow
          key={`${row.part.id} ${row.warehouse.id}`}
          title={positionTitle(row)}
          disabled={disabled}
          onPress={() => choose(row)}
        />
      ))}
      {rows.length > shown && (
        <PrimaryButton secondary title="Показать ещё" onPress={() => setShown(shown + PAGE)} />
      )}
    </Group>
  );
}

interface ChoicesProps {
  row: StockRow;
  /** Each press on a position leads here, or it would seem dead below a long list. */
  presses: number;
  start: ReturnType<typeof useCountStart>;
}

/** A position with lots is counted as a whole or one lot at a time. */
function Choices({ row, presses, start }: ChoicesProps) {
  const { text } = useTheme();
  // A changed string marks a new press, which is why the number is passed on as text.
  const place = useSeen(String(presses));
  return (
    <View ref={place} style={{ gap: spacing.md }}>
      <Text style={text.body}>{dots(row.part.article, row.warehouse.name)}</Text>
      {countChoices(row).map((choice) => (
        <PrimaryButton
          key={choice.title}
          secondary
          title={choice.title}
          disabled={start.busy}
          onPress={() => start.run(choice.start)}
        />
      ))}
    </View>
  );
}
