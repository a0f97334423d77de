/*
 * Shows the warranty part of a request inside a fold, and what stands there turns on the claim.
 * Until the claim leaves DRAFT, a user who may write gets the extraction form; after that the sent
 * claim and the block for the maker's side take its place. ActReview stands above them in both
 * cases.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import type { RequestStatus } from "@/model/requests/requestCodes";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Fold } from "@/ui/Fold";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { ClaimRecipientPreview } from "../claim/ClaimRecipientPreview";
import { ManufacturerClaimBlock } from "../claim/ManufacturerClaimBlock";
import { ActReview } from "./ActReview";
import { CommercialWarrantyRows } from "./CommercialWarrantyRows";
import { ExtractionForm } from "./ExtractionForm";
import { commercialWarranty } from "./queries";

interface Props {
  id: string;
  status: RequestStatus;
  writable: boolean;
}

/** The warranty part of a commercial repair, from the engineer's mark to the settlement with the maker. */
export function CommercialWarrantyBlock(props: Props) {
  // The list of claims leads here.
  const { approval } = useLocalSearchParams<{ approval?: string }>();
  return (
    <Fold
      title={props.writable ? "Выделить гарантийные работы из заявки" : "Гарантийная часть заявки"}
      startsOpen={approval === "CLAIM"}
    >
      <WarrantyPart {...props} />
    </Fold>
  );
}

function WarrantyPart({ id, status, writable }: Props) {
  const part = useQuery(commercialWarranty(id));
  return (
    <Loaded of={part} wait="Загрузка…" failed={({ message }) => message} retry="Повторить">
      {(data) => {
        const { claim } = data;
        // No claim and a draft both count as not sent. A true value also tells TypeScript that
        // claim is there, which SentClaim needs.
        const isSent = !!claim && claim.status !== "DRAFT";
        return (
          <>
            <ActReview id={id} data={data} writable={writable} />
            {!isSent && writable && <ExtractionForm id={id} data={data} />}
            {isSent && <SentClaim claim={claim} />}
            {isSent && <ManufacturerClaimBlock requestId={id} requestStatus={status} />}
          </>
        );
      }}
    </Loaded>
  );
}

/**
 * The works come from the claim itself, not from the rows of the request, so they are the ones
 * that the decisions beside them answer.
 */
function SentClaim({ claim: { id, commercialWork, commercialDecisions } }: { claim: ManufacturerClaim }) {
  return (
    <>
      <ClaimRecipientPreview id={id} />
      {commercialWork && (
        <Section>
          <CommercialWarrantyRows work={commercialWork} decisions={commercialDecisions} />
        </Section>
      )}
    </>
  );
}
