/*
 * Lets a fleet decide on the parts offered for its machine: approve an offer, reject them, or mark
 * an approved purchase as paid. The list is read only for fleet companies, and each quote becomes
 * a card with its own state. Every button of a card goes through one shared change, which asks for
 * confirmation, posts the step and recognises success by finding the decision in the list. The
 * rules on what is open, decided or payable come from approvalRules, and this code combines them
 * with the user's permission.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan, useSession } from "@/core/session";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { CustomerPartApproval } from "@/model/parts/marketRecords";
import { Card } from "@/ui/Card";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { OfferValidity } from "../OfferValidity";
import { partApprovals } from "../queries";
import { isAskedToConfirm } from "../validityRules";
import {
  type ApprovalStep,
  approvalLines,
  approvalOf,
  approvalQuestion,
  approvalTitle,
  canMarkPaid,
  hasDecided,
  isOfferOpen,
  offerLines,
  rejection,
} from "./approvalRules";

interface Props {
  requestId: string;
  /** Nothing is bought for the request any more. */
  isOver: boolean;
}

/** The parts that a contractor has found for a fleet's machine: the fleet takes an offer, or leaves it to him. */
export function PartApprovals({ requestId, isOver }: Props) {
  // Other companies send no request at all, as this also switches the query off. The early return
  // has to stay below both hooks, which must run on every render.
  const isFleet = useSession().user?.companyMode === "FLEET_OWNER";
  const { data: quotes = [] } = useQuery({ ...partApprovals(requestId), enabled: isFleet });
  if (!isFleet) return null;
  return quotes.map((quote) => (
    <Approval key={quote.id} requestId={requestId} isOver={isOver} quote={quote} />
  ));
}

/**
 * One component for each quote, so that a decision in progress blocks the buttons of its own card
 * and not those of the others.
 */
function Approval({ requestId, isOver, quote }: Props & { quote: CustomerPartApproval }) {
  const { text, tone } = useTheme();
  const { id, approval, lines, offers, recommendedOfferId } = quote;
  // Without this permission the card still shows the offers and their state, but no decision
  // buttons; while the decision is pending, a line says who can take it.
  const mayDecide = useCan()("estimate:approve");
  const isPending = approval === "PENDING";
  // Holds an offer's id, "reject" or "paid". The change knows only that it is busy, so this tells
  // which button to show as working.
  const [pressed, setPressed] = useState("");
  // The step's name is also the last part of the path, and only some steps carry a body. Success
  // is judged by quote and step together, so an approval is not taken for a payment. The refreshed
  // key is the beginning of the key that partApprovals reads under.
  const decide = useChange<ApprovalStep>({
    ask: (step) => approvalQuestion(step, quote, isOver),
    send: ({ step, body }) => api(at("customer-part-quotes", id, step), { method: "POST", body }),
    taken: (step) =>
      becomes(partApprovals(requestId), (all) =>
        all.some((known) => known.id === id && hasDecided(known, step)),
      ),
    refresh: [["requests"]],
    refused: ["Не сохранено", "Повторите"],
    done: (_, { step }) => {
      // Only approval opens a message, because it sets off something outside this card: the
      // supplier's invoice. The other steps end without one.
      if (step === "approve")
        void tell("Утверждено", "Поставщик выставит вам счёт, подрядчик получит запчасти");
    },
  });
  /** One button turns, and the others wait for it. */
  const press = (name: string, step: ApprovalStep) => ({
    busy: decide.busy && pressed === name,
    disabled: decide.busy,
    // The name is set along with the run, so the busy state lands on the button just pressed and
    // not on the one used before.
    onPress: () => {
      setPressed(name);
      decide.run(step);
    },
  });
  return (
    <Card frame={isPending ? "warn" : "iron"}>
      <Group>
        <Text role="heading" style={[text.heading, isPending && tone.warn]}>
          {approvalTitle(quote)}
        </Text>
        <Lines of={approvalLines(quote)} />
      </Group>
      <Entries of={offers}>
        {(offer) => {
          // Governs both confirming the offer anew and approving it. An expired offer that is
          // otherwise open keeps the first and loses the approve button, so its terms have to be
          // confirmed again before it can be taken.
          const isOpen = mayDecide && isOfferOpen(quote, offer, isOver);
          return (
            <>
              <Group>
                <Text style={text.body}>
                  {offer.supplier.name}
                  {offer.id === recommendedOfferId && <Text style={tone.safe}> · советует подрядчик</Text>}
                </Text>
                <Lines of={offerLines(offer, lines)} />
              </Group>
              <OfferValidity
                offer={offer}
                lines={lines}
                action={
                  isOpen
                    ? {
                        path: at("customer-part-quotes", id, "offers", offer.id, "reconfirm"),
                        taken: becomes(partApprovals(requestId), (all) =>
                          all.some(({ offers }) => isAskedToConfirm(offers, offer.id)),
                        ),
                      }
                    : undefined
                }
              />
              {isOpen && !offer.expired && (
                <PrimaryButton title="Утвердить" {...press(offer.id, approvalOf(offer, lines))} />
              )}
            </>
          );
        }}
      </Entries>
      {isPending && mayDecide && (
        <PrimaryButton secondary title="Отклонить" {...press("reject", rejection(isOver))} />
      )}
      {mayDecide && canMarkPaid(quote) && (
        <PrimaryButton secondary title="Оплачено" {...press("paid", { step: "paid" })} />
      )}
      {isPending && !mayDecide && (
        <Text style={text.secondary}>Утверждает диспетчер парка, руководитель или администратор.</Text>
      )}
    </Card>
  );
}
