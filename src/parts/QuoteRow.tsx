import { Lines } from "@/ui/Lines";
import { RecordRow } from "@/ui/RecordRow";

export interface QuoteRowTexts {
  title: string;
  state: string;
  tone: "safe" | "warn";
  facts: string;
  /** It stands out among the others. */
  isMarked?: boolean;
}

/** A price request in a list of buyers or sellers. */
export function QuoteRow({ row, onPress }: { row: QuoteRowTexts; onPress(): void }) {
  const { title, state, tone, facts, isMarked } = row;
  return (
    <RecordRow frame={isMarked ? "blaze" : "iron"} onPress={onPress}>
      <Lines
        of={[
          { text: title, value: { text: state, kind: "secondary", tone } },
          { text: facts, kind: "caption" },
        ]}
      />
    </RecordRow>
  );
}
