import type { QueryClient } from "@tanstack/react-query";
import type { ExchangeListing, Offer } from "@/model/exchange/listings";
import { exchangeListing } from "../queries";

/** Shows the company's offer as it now stands. The listing is read again as well, which may take long on a bad line. */
export function showOffer(queries: QueryClient, listingId: string, myOffer: Offer): void {
  queries.setQueryData<ExchangeListing>(
    exchangeListing(listingId).queryKey,
    (seen) => seen && { ...seen, myOffer },
  );
}
