import { api } from "@/core/api";
import type { PartQuoteLine } from "@/model/parts/quoteRecords";
import { Failure } from "@/ui/Failure";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { type AskToConfirm, canAskToConfirm, type ValidOffer, validityLines } from "./validityRules";

interface Props {
  offer: ValidOffer;
  lines: readonly Pick<PartQuoteLine, "id" | "article">[];
  /** Nothing when the viewer may not ask. */
  action?: AskToConfirm | undefined;
}

/** How long an offer holds, and what the supplier has changed in it. */
export function OfferValidity({ offer, lines, action }: Props) {
  const confirm = useChange({
    send: ({ path }: AskToConfirm) => api(path, { method: "POST" }),
    taken: (asked) => asked.taken,
    refresh: [["part-quotes"], ["requests"]],
    refused: "here",
  });
  const texts = validityLines(offer, lines).filter(Boolean);
  const mayAsk = !!action && canAskToConfirm(offer);
  // An empty block would still take up a place in the offer's card.
  if (texts.length === 0 && !mayAsk) return null;
  return (
    <Group gap="lg">
      <Lines of={texts} />
      {mayAsk && (
        <>
          <PrimaryButton
            secondary
            title="Запросить подтверждение"
            busy={confirm.busy}
            onPress={() => confirm.run(action)}
          />
          <Failure of={[confirm]} />
        </>
      )}
    </Group>
  );
}
