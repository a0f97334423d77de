/*
 * Loads one claim by the id in the route and lays out its recipient's work on it, from the summary
 * and the returned part to compensations, photos, paid repair rows, service order, visit and
 * history. The sections built here take the loaded claim and hide or lock themselves by its status
 * and the user's right to decide. The service order and the visit get just the id.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Fragment, useState } from "react";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Card } from "@/ui/Card";
import { Group } from "@/ui/Group";
import { LedTo } from "@/ui/LedTo";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { ClaimHistory } from "../claim/ClaimHistory";
import { ClaimPhotos } from "../claim/ClaimPhotos";
import { ClaimRecipientDetails } from "../claim/ClaimRecipientDetails";
import { claimPath } from "../claimSide";
import { deadlineDay } from "../claimTexts";
import { CommercialRowDecisions } from "../commercial/CommercialRowDecisions";
import { CommercialWarrantyRows } from "../commercial/CommercialWarrantyRows";
import { CompensationReconciliation } from "../compensation/CompensationReconciliation";
import { incomingClaim } from "../queries";
import { FactoryWarrantyVisit } from "../visit/FactoryWarrantyVisit";
import { ClaimServiceOrder } from "./ClaimServiceOrder";
import { IncomingUnit } from "./IncomingUnit";
import { InfoRequestForm } from "./InfoRequestForm";
import { mayAskForData, questionLine } from "./incomingCardRules";
import { incomingStatus } from "./incomingListRules";

/** A claim as its recipient works on it. */
export function IncomingClaimScreen() {
  // The visits that wait for an answer lead straight to it.
  const { id, part } = useLocalSearchParams<{ id: string; part?: "visit" }>();
  // Chosen as a component, so the visit is written once below. `Fragment` adds nothing around it
  // when the route names no part.
  const Visit = part === "visit" ? LedTo : Fragment;
  // Each section that takes `read` sees the same result, so a refetch updates them together.
  const claim = useQuery(incomingClaim(id));
  return (
    <Screen>
      <Loaded of={claim} wait={<Spinner />} retry="Повторить загрузку">
        {(read) => (
          <>
            {/* Once anybody has asked, the next question starts afresh. */}
            <Summary key={read.status} claim={read} />
            <IncomingUnit claim={read} />
            <Compensations claim={read} />
            <Photos claim={read} />
            <CommercialWork claim={read} />
            <ClaimServiceOrder id={id} />
            <Visit>
              <FactoryWarrantyVisit id={id} />
            </Visit>
            <ClaimHistory claimId={id} events={read.events} work={read.commercialWork} incoming />
          </>
        )}
      </Loaded>
    </Screen>
  );
}

interface Props {
  claim: ManufacturerClaim;
}

function Summary({ claim }: Props) {
  const decides = useCan()("claim:decide");
  // The status key set by the parent remounts this component when the status changes, which puts
  // this back to false. A refetch that leaves the status alone keeps an open form open.
  const [asking, setAsking] = useState(false);
  const { id, number, status, deadlineAt } = claim;
  // Guards the form as well as the button: if the claim stops allowing questions, an open form
  // goes away too, though `asking` is still true.
  const mayAsk = decides && mayAskForData(claim);
  return (
    // As one part: the form that a press opens comes into sight.
    <Group gap="lg">
      <Section title={number}>
        <ClaimRecipientDetails claim={claim}>
          <Row label="Статус" value={incomingStatus(status)} />
          {deadlineAt && <Row label="Ответ до" value={deadlineDay(deadlineAt)} />}
        </ClaimRecipientDetails>
        <Lines of={[questionLine(claim)]} />
        {mayAsk && !asking && (
          <PrimaryButton secondary title="Запросить данные" onPress={() => setAsking(true)} />
        )}
      </Section>
      {mayAsk && asking && <InfoRequestForm id={id} close={() => setAsking(false)} />}
    </Group>
  );
}

/** What was granted, and what the recipient has sent towards it. */
function Compensations({ claim }: Props) {
  // Read before the early return, since hooks have to run on each render whatever the status is.
  const writable = useCan()("claim:decide");
  if (claim.status !== "ACCEPTED") return null;
  // Whoever may decide sees each compensation, as he may have yet to send something. Others see
  // those with at least one shipment, a missing list counting as an empty one. Of two
  // compensations with none and one shipment, the first user gets two cards and the second gets
  // one.
  return claim.compensations
    .filter(({ shipments }) => writable || !!shipments?.length)
    .map((item) => (
      <Card key={item.id}>
        <CompensationReconciliation claim={claim} item={item} incoming writable={writable} />
      </Card>
    ));
}

/**
 * The count in the title and the photos come from the same ids, so a claim without photos shows 0
 * and the sentence in their place. The address is built for the recipient's side by `incoming:
 * true`.
 */
function Photos({ claim }: Props) {
  const { text } = useTheme();
  const { photoIds } = claim;
  return (
    <Section title={`Фотографии · ${photoIds.length}`}>
      {photoIds.length === 0 && <Text style={text.secondary}>Фотографий пока нет.</Text>}
      <ClaimPhotos base={`/api/v1${claimPath({ claim, incoming: true }, "photos")}`} photos={photoIds} />
    </Section>
  );
}

/** The rows of a repair that the customer paid for, and what the factory says to each. */
function CommercialWork({ claim }: Props) {
  const decides = useCan()("claim:decide");
  const { commercialWork, status } = claim;
  // Not every claim carries such rows, and without them neither section is drawn. With them, the
  // decisions are rendered in any status but can be written just in SENT and INFO_REQUESTED, and
  // by a user who may decide; a settled claim still goes through the same component with
  // `writable` false.
  if (!commercialWork) return null;
  return (
    <>
      <Section title="Гарантийная часть">
        <CommercialWarrantyRows work={commercialWork} />
      </Section>
      <CommercialRowDecisions
        claim={claim}
        writable={decides && (status === "SENT" || status === "INFO_REQUESTED")}
      />
    </>
  );
}
