/*
 * Offers planned parts of open repairs, folded away under a title, to be added to the form as
 * lines. The list comes from a query, while what is already added is worked out from the form's
 * rows, so a part becomes available again when its row is removed. Adding is left to the caller.
 */
import { useQuery } from "@tanstack/react-query";
import type { PurchaseCandidate } from "@/model/parts/quoteRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { Fold } from "@/ui/Fold";
import type { FormRows } from "@/ui/formRows";
import { Group } from "@/ui/Group";
import { noteKeystroke } from "@/ui/keystrokes";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { Spinner } from "@/ui/Spinner";
import { useRule } from "@/ui/useRule";
import { purchaseCandidates } from "../queries";
import { isAdded, type QuoteFormLine } from "./quoteFormRules";

interface Props {
  rows: FormRows<QuoteFormLine>;
  /**
   * Gets the whole candidate, because the new row also keeps which repair it is for.
   */
  add(part: PurchaseCandidate): void;
  /**
   * Set by the caller once the form holds the most lines a quote may have; it disables the whole
   * list.
   */
  isFull: boolean;
}

/** Planned parts of several repairs, for one purchase. */
export const PurchaseCandidates = (props: Props) => (
  <Fold title="Добавить из нескольких ремонтов">
    <Candidates {...props} />
  </Fold>
);

function Candidates({ rows, add, isFull }: Props) {
  const candidates = useQuery(purchaseCandidates());
  // Works from the rows, not from earlier presses, so this list and the form can't disagree about
  // what was added.
  const added = useRule(rows, ({ rows: lines }) => {
    const known = candidates.data?.filter((part) => isAdded(lines, part)) ?? [];
    // Joined into one string because strings compare by value, while a new array would differ from
    // the last one on every run even with the same ids. Before the query has data the result is an
    // empty string.
    return known.map(({ id }) => id).join(" ");
  });
  return (
    <Loaded
      of={candidates}
      wait={<Spinner />}
      failed={({ message }) => message}
      empty="В открытых ремонтах нет запланированных позиций с артикулами"
    >
      {(all) => (
        <Group gap="sm">
          {all.map((part) => (
            <OptionRow
              key={part.id}
              title={dots(
                part.requestNumber,
                part.article,
                part.name,
                `${formatNumber(part.quantity)} ${part.unit}`,
              )}
              disabled={isFull || added.includes(part.id)}
              onPress={() => {
                noteKeystroke();
                add(part);
              }}
            />
          ))}
        </Group>
      )}
    </Loaded>
  );
}
