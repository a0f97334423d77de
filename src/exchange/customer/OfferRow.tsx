/*
 * Shows one contractor's offer to the customer and lets him choose it or mark it as the reserve.
 * The parent passes the offer with its request, and `compact` swaps the full profile for the few
 * lines that differ between offers. Both actions are offered only while the offer is ACTIVE, so a
 * settled offer is read-only apart from the call button in its profile. Choosing reads the offers
 * again before posting, and each action recognises success from queried data: the offers list for
 * the choice, the request detail for the reserve.
 */
import { useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { readNow } from "@/core/readNow";
import { becomes, taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { OFFER_STATUS_LABELS } from "@/model/exchange/exchange";
import type { CustomerOffer } from "@/model/exchange/listings";
import { formatRub } from "@/model/money/roubles";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { AppError } from "@/model/server/errors";
import { requestDetail } from "@/requests/queries";
import { CallButton } from "@/ui/CallButton";
import { ChangeButton } from "@/ui/ChangeButton";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { OfferScopeSummary } from "../OfferScopeSummary";
import { exchangeKeys, requestOffers } from "../queries";
import { ContractorBadges } from "../reviews/ContractorBadges";
import { RatingLine } from "../reviews/RatingLine";
import { comparedLines, termLines, trustLines } from "./offerLines";

interface Props {
  offer: CustomerOffer;
  request: RequestDetail;
  /** Only what tells the offers apart. */
  compact: boolean;
}

/** A contractor's offer, which the customer may choose. */
export function OfferRow({ offer, request, compact }: Props) {
  // Any status but ACTIVE adds a warning line with its label and removes both buttons.
  const isActive = offer.status === "ACTIVE";
  // The listing can be absent, which is why the reserve button tests it first. That button also
  // needs `target` and `reserveRound` to be unset.
  const { listing } = request;
  return (
    <>
      <Group>
        <Lines
          of={[
            { text: offer.contractor.name, kind: "heading", value: formatRub(offer.price) },
            !isActive && { text: OFFER_STATUS_LABELS[offer.status], kind: "secondary", tone: "warn" },
          ]}
        />
        {compact ? <Lines of={comparedLines(offer)} /> : <Profile offer={offer} request={request} />}
      </Group>
      {isActive && <ChooseButton offer={offer} request={request} />}
      {isActive && !!listing && !listing.target && !listing.reserveRound && (
        <ReserveButton
          offerId={offer.id}
          requestId={request.id}
          marked={listing.reserveOfferId === offer.id}
        />
      )}
    </>
  );
}

function Profile({ offer, request }: Omit<Props, "compact">) {
  const { contractor, scope, comment, status } = offer;
  // An ACCEPTED offer alone is not enough for a call: while the request awaits prepayment the
  // button stays away even if a phone is present. The compact row never renders this profile, so
  // it has no call button either.
  const mayCall = status === "ACCEPTED" && !request.awaitingPrepayment;
  return (
    <>
      <ContractorBadges badges={contractor.profile.badges} />
      <Lines of={trustLines(offer)} />
      <RatingLine rating={contractor.rating} />
      <Lines of={termLines(offer)} />
      {scope && <OfferScopeSummary scope={scope} />}
      <Lines of={[comment]} />
      {mayCall && contractor.phone && <CallButton phone={contractor.phone} who="исполнителю" />}
    </>
  );
}

function ChooseButton({ offer: shown, request: { id, number } }: Omit<Props, "compact">) {
  const queries = useQueryClient();
  const offers = requestOffers(id);
  // One press passes the offer on screen through the whole chain: `ask` words the question from
  // it, `send` posts it, `taken` looks for it in the list and `done` names its contractor.
  const choose = useChange({
    ask: ({ contractor, price }: CustomerOffer) => ({
      title: "Выбрать исполнителя?",
      text: `${contractor.name} получит заявку за ${formatRub(price)}. Остальные отклики закроются. Если нужна предоплата, контакты откроются после её поступления.`,
      yes: "Выбрать",
    }),
    send: async (offer, { user }) => {
      // He may have changed his terms while the customer was asked about the old ones.
      const now = (await readNow(queries, offers)).find((one) => one.id === offer.id);
      // Compares the version the customer saw with the one just read. An offer shown with an
      // `updatedAt` of 08:00 and now at 08:05 throws STALE_VERSION before anything is posted. An
      // offer no longer in the list passes this check, and the POST decides.
      if (now && now.updatedAt !== offer.updatedAt) {
        throw new AppError("STALE_VERSION", "Исполнитель изменил отклик. Проверьте условия");
      }
      return api<CustomerOffer>(at("requests", id, "offers", offer.id, "accept"), { method: "POST", user });
    },
    // The choice counts as made only when the list holds this offer as ACCEPTED; its mere presence
    // proves nothing.
    taken: (offer) =>
      taken(offers, (now) => now.find((one) => one.id === offer.id && one.status === "ACCEPTED")),
    refresh: [["requests"], exchangeKeys.all],
    refused: ["Не получилось", "Исполнитель не выбран"],
    done: ({ contractor }) => {
      void tell(
        "Исполнитель выбран",
        `Заявка ${number} передана: ${contractor.name}. Инженера назначит исполнитель`,
      );
    },
  });
  // Passes the offer exactly as rendered. Its `updatedAt` must be the one the customer saw, or the
  // version check in `send` would compare fresh data with itself.
  return <PrimaryButton title="Выбрать" busy={choose.busy} onPress={() => choose.run(shown)} />;
}

interface ReserveProps {
  offerId: string;
  requestId: string;
  /** This offer is the reserve. */
  marked: boolean;
}

function ReserveButton({ offerId, requestId, marked }: ReserveProps) {
  // The button is a toggle: an unmarked offer "a" sends "a", and a marked one sends null to clear
  // the mark. `taken` compares against the same value and turns a missing reserve into null, so
  // clearing is also recognised when the listing has gone.
  const wanted = marked ? null : offerId;
  return (
    <ChangeButton
      secondary
      title={marked ? "Снять отметку «Запасной»" : "Отметить запасным"}
      send={() =>
        api(at("requests", requestId, "listing", "reserve"), {
          method: "PATCH",
          body: { offerId: wanted },
        })
      }
      taken={() =>
        becomes(requestDetail(requestId), ({ listing }) => (listing?.reserveOfferId ?? null) === wanted)
      }
    />
  );
}
