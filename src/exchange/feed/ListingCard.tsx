import type { ExchangeListing } from "@/model/exchange/listings";
import { Lines } from "@/ui/Lines";
import { RecordRow } from "@/ui/RecordRow";
import { cardLines } from "./cardRules";

interface Props {
  listing: ExchangeListing;
  /** The list's present time. */
  now: Date;
  onPress(): void;
}

/** A customer's request in the contractors' feed. */
export function ListingCard({ listing, now, onPress }: Props) {
  return (
    <RecordRow onPress={onPress}>
      <Lines of={cardLines(listing, now)} />
    </RecordRow>
  );
}
