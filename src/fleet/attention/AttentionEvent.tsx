/*
 * Draws one fleet event as linked lines and, for a dispatcher, a button to plan the next step. The
 * step's screen gets only the kind and source id as parameters.
 */
import { router } from "expo-router";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { LinkLines } from "@/ui/LinkLines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import type { FleetAttentionItem } from "../attentionRules";
import { eventLines, eventPath } from "./attentionTexts";

interface Props {
  item: FleetAttentionItem;
  now: Date;
  /** The user decides who does what about it. */
  dispatches: boolean;
}

/** An event of the fleet, and its next step. */
export function AttentionEvent({ item, now, dispatches }: Props) {
  const { kind, sourceId, requestId, followUp } = item;
  const { claimWrite } = abilitiesOf(useSession().user);
  // A reply needs a request to belong to and the right to write claims. Without either, the event
  // keeps its usual link.
  const replies = kind === "CLAIM_INFO" && claimWrite && !!requestId;
  // A follow-up that is done counts as none, so the button offers to set a new step instead of
  // changing the old deadline.
  return (
    <>
      <LinkLines
        of={eventLines(item, replies, now)}
        to={replies ? requestScreenPath(requestId, "claim-action", { kind: "reply" }) : eventPath(item)}
      />
      {dispatches && (
        <PrimaryButton
          secondary
          title={followUp && !followUp.doneAt ? "Изменить срок" : "Назначить следующий шаг"}
          onPress={() => router.push({ pathname: "/fleet-step", params: { kind, sourceId } })}
        />
      )}
    </>
  );
}
