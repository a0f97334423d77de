/*
 * Chooses what a count sheet offers from its status and the user's rights: counting, reviewing, or
 * just reading with a way back to the list. The title and summary lines are the same in all three
 * cases.
 */
import { useSession } from "@/core/session";
import {
  canReviewStockCellCount,
  STOCK_CELL_COUNT_LABELS,
  type StockCellCount,
} from "@/model/parts/cellCounts";
import { dots } from "@/model/text/texts";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { Cells } from "./Cells";
import { Counting } from "./Counting";
import { sheetLines } from "./countRules";
import { Review } from "./Review";

/**
 * Counting imports this as a type alone, so that import adds no circle between the modules at run
 * time.
 */
export interface SheetProps {
  sheet: StockCellCount;
  changed(sheet: StockCellCount): void;
  close(): void;
}

/** One count sheet. Who counts fills it in, a manager approves it or sends cells back. */
export function CountSheet({ write, ...props }: SheetProps & { write: boolean }) {
  const { user } = useSession();
  const { sheet, close } = props;
  const { part, status } = sheet;
  // Counting and reviewing need different statuses, so at most one of the two is on.
  const counts = status === "DRAFT" && write;
  const reviews = status === "SUBMITTED" && !!user && canReviewStockCellCount(user.role);
  return (
    <Section title={dots(part.article, STOCK_CELL_COUNT_LABELS[status])}>
      <Lines of={sheetLines(sheet)} />
      {counts && <Counting {...props} />}
      {reviews && <Review {...props} />}
      {!counts && !reviews && (
        <>
          <Cells sheet={sheet} />
          <PrimaryButton secondary title="К списку ведомостей" onPress={close} />
        </>
      )}
    </Section>
  );
}
