/*
 * Shows, for each part of a request, what was reserved, used and released, and lets the user
 * confirm it where the record allows. The query supplies the review and the right to confirm; the
 * press posts no quantities, only the version obtained through the form version hook. Once the
 * record carries a confirmation time, the same rows are worded as done. A record without a review
 * draws nothing.
 */
import { useQuery } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { StockReconciliationRecord } from "@/model/parts/requestStockBodies";
import { followUpPartKey } from "@/model/requests/followUpRules";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { type Line, Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useFormVersion } from "@/ui/useFormVersion";
import { stockReconciliation } from "./queries";

/**
 * The review without its empty case, so that the type of a row can be taken from it.
 */
type Review = NonNullable<StockReconciliationRecord["review"]>;

/** Compares what was reserved with what was used; its confirmation frees the rest. */
export function StockReconciliation({ id }: { id: string }) {
  const record = useQuery(stockReconciliation(id));
  // A press confirms the rows on the screen: only a change of theirs refuses it.
  const withVersion = useFormVersion(
    stockReconciliation(id),
    ({ version, review }) => ({ version, sent: review?.rows }),
    false,
  );
  // The request has no body: which rows are meant is carried by ifMatch alone, so it must not be
  // sent without the version.
  const confirm = useChange({
    send: () =>
      withVersion((ifMatch) =>
        api<StockReconciliationRecord>(at("requests", id, "stock-reconciliation", "confirm"), {
          method: "POST",
          ifMatch,
        }),
      ),
    // Any confirmation time is enough, so a confirmation made by somebody else counts as well.
    taken: () => becomes(stockReconciliation(id), ({ review }) => !!review?.confirmedAt),
    refresh: [["requests"], ["stock"]],
    refused: "here",
  });
  return (
    <Loaded of={record} retryTells retry="Повторить загрузку сверки запчастей">
      {({ review, canConfirm }) =>
        review && (
          <Section title="Сверка запчастей">
            <Entries of={review.rows} by={followUpPartKey}>
              {(row) => <Lines of={rowLines(row, !!review.confirmedAt)} />}
            </Entries>
            {!!review.confirmedAt && <Lines of={[{ text: "Сверка подтверждена", tone: "safe" }]} />}
            {canConfirm && (
              <PrimaryButton
                title="Подтвердить сверку запчастей"
                busy={confirm.busy}
                onPress={() => confirm.run()}
              />
            )}
            <Failure of={[confirm]} />
          </Section>
        )
      }
    </Loaded>
  );
}

/**
 * The release is taken from the record and not worked out here. With 5 reserved, 3 used and 2 to
 * release, the second line names all three; with a release of 0 it ends after what was used.
 */
function rowLines(row: Review["rows"][number], confirmed: boolean): Line[] {
  const { article, name, reserved, used, release, unit } = row;
  // Future tense before the confirmation, past tense after it.
  const freed = `${confirmed ? "освобождено" : "освободится"} ${formatNumber(release)} ${unit}`;
  return [
    dots(article, name),
    {
      text: dots(
        `В резерве было ${formatNumber(reserved)}`,
        `использовано ${formatNumber(used)} ${unit}`,
        release > 0 && freed,
      ),
      kind: "secondary",
    },
  ];
}
