import { OFFER_SCOPE_LABELS, type OfferScope } from "@/model/requests/actParts";
import { dots } from "@/model/text/texts";
import { Lines } from "@/ui/Lines";

const CAPTIONS = Object.entries(OFFER_SCOPE_LABELS) as [keyof OfferScope, string][];

/** What the price of an offer covers, as far as the contractor said it. */
export function OfferScopeSummary({ scope }: { scope: OfferScope }) {
  return (
    <Lines
      of={CAPTIONS.map(
        ([part, caption]) => !!scope[part] && { text: dots(caption, scope[part]), kind: "secondary" },
      )}
    />
  );
}
