/*
 * Shows the claim made on a request's works. The claim's rows come in two parts, chosen by the
 * side given in the answer, and the photos stand between them.
 */
import { useQuery } from "@tanstack/react-query";
import { at } from "@/core/at";
import { PhotoStrip } from "@/media/PhotoStrip";
import { Section } from "@/ui/Section";
import { dealClaim } from "../queries";
import { PaymentRows } from "./PaymentStatus";
import { claimRows } from "./paymentRows";

/** The customer's claim on works that he has paid for. */
export function DealClaimStatus({ requestId }: { requestId: string }) {
  const { data } = useQuery(dealClaim(requestId));
  // Draws nothing both while the answer is awaited and when it holds no claim.
  if (!data?.claim) return null;
  // The answer may leave the photos out, and the empty default covers that for the length check
  // below.
  const { id, photos = [] } = data.claim;
  const { head, rest } = claimRows(data.side, data.claim);
  return (
    <Section title="Претензия по работам">
      <PaymentRows of={head} />
      {photos.length > 0 && (
        <PhotoStrip
          photos={photos.map((photo) => ({
            ...photo,
            url: `/api/v1${at("deal-claims", id, "photos", photo.id)}`,
          }))}
          label={() => "Фото к претензии"}
        />
      )}
      <PaymentRows of={rest} />
    </Section>
  );
}
