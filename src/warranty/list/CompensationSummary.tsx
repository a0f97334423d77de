/*
 * Shows in a fold what has been granted by each maker, whose rows lead on to the requests.
 * `Makers` reads the summary and holds which maker is open and how far. `Maker` only draws what it
 * is given and reports taps back, so opening one maker folds the one before.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { requestPath } from "@/model/requests/requestLinks";
import type { ClaimCompensationSummary } from "@/model/warranty/claimRecords";
import { Card } from "@/ui/Card";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { claimCompensationTotalsText } from "../claimTexts";
import { compensationRowText, compensationRowTitle } from "./claimListRules";

/**
 * Shares its first key part with the lists of claims, so invalidating "manufacturer-claims" takes
 * in this summary too.
 */
const compensationSummary = () =>
  read<ClaimCompensationSummary>(
    ["manufacturer-claims", "compensation-summary"],
    at("manufacturer-claims", "compensation-summary"),
  );

/** What the makers have granted and still owe. */
export function CompensationSummary() {
  return (
    <Fold title="Сводка возмещений">
      <Makers />
    </Fold>
  );
}

/**
 * Rows shown on opening, and added by each tap for more. With 45 rows the limit goes 20, 40, 60,
 * and the last step shows all 45.
 */
const PAGE = 20;

function Makers() {
  const { text } = useTheme();
  const summary = useQuery(compensationSummary());
  // The id and the count change together, so a count can't pass from one maker to another: the
  // next one opened starts at `PAGE` again.
  const [open, setOpen] = useState<{ id: string; shown: number } | null>(null);
  return (
    <Loaded of={summary} wait={<Spinner />} retryTells retry="Повторить загрузку сводки">
      {({ truncated, manufacturers }) => (
        <>
          {truncated && (
            <Text style={text.caption}>Итоги по всем позициям. Показано до 1000 строк на завод.</Text>
          )}
          {manufacturers.length === 0 && (
            <Text style={text.secondary}>Согласованных возмещений пока нет</Text>
          )}
          {manufacturers.map((maker) => {
            // Zero stands for folded. `toggle` relies on that: from 0 it opens the first page,
            // from any other count it folds.
            const shown = open?.id === maker.id ? open.shown : 0;
            return (
              <Maker
                key={maker.id}
                maker={maker}
                shown={shown}
                toggle={() => setOpen(shown ? null : { id: maker.id, shown: PAGE })}
                showMore={() => setOpen({ id: maker.id, shown: shown + PAGE })}
              />
            );
          })}
        </>
      )}
    </Loaded>
  );
}

interface MakerProps {
  maker: ClaimCompensationSummary["manufacturers"][number];
  /** How many of its rows show; none while it is folded. */
  shown: number;
  /**
   * Folding forgets the count, so a maker opened again starts from the first page.
   */
  toggle(): void;
  showMore(): void;
}

/**
 * `shown` may be larger than the number of rows, as `slice` stops at the end. The button for more
 * needs rows beyond the limit, so a maker with exactly 20 doesn't get it.
 */
function Maker({ maker: { name, totals, rows }, shown, toggle, showMore }: MakerProps) {
  const { text } = useTheme();
  return (
    <Card>
      <Tap aria-expanded={shown > 0} onPress={toggle} style={styles.lines}>
        <Text style={text.heading}>{name}</Text>
        <Lines of={totals.map((total) => ({ text: claimCompensationTotalsText(total), kind: "caption" }))} />
      </Tap>
      {rows.slice(0, shown).map((row) => (
        <Tap
          key={row.id}
          role="link"
          onPress={() => router.push(requestPath(row.requestId, { approval: "CLAIM" }))}
          style={styles.lines}
        >
          <Lines of={[compensationRowTitle(row), { text: compensationRowText(row), kind: "caption" }]} />
        </Tap>
      ))}
      {shown > 0 && rows.length > shown && (
        <View>
          <PrimaryButton secondary title="Показать ещё" onPress={showMore} />
        </View>
      )}
    </Card>
  );
}

/**
 * Used by the maker's heading and by its rows alike, so that a single short line still leaves
 * `TAP_SIZE` to press.
 */
const styles = StyleSheet.create({
  lines: { gap: spacing.xs, minHeight: TAP_SIZE, justifyContent: "center" },
});
