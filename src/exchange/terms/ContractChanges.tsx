/*
 * Lists the changes of terms asked for in a deal and offers the answers open to the viewer.
 * `ContractChanges` draws a card for each change and, where allowed, the way to propose another.
 * `Answer` appears on pending ones: the contractor can withdraw, the customer can agree or go on
 * to refuse. Agreeing and withdrawing are sent from here, while proposing and refusing open the
 * terms screen, where texts are typed.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan } from "@/core/session";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { CONTRACT_CHANGE_STATUS_LABELS } from "@/model/exchange/exchange";
import type { ContractChange } from "@/model/exchange/exchangeDeals";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { requestDetail } from "@/requests/queries";
import { Card } from "@/ui/Card";
import { ChangeButton } from "@/ui/ChangeButton";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import type { Palette } from "@/ui/palettes";
import { useTheme } from "@/ui/theme";
import { dealSide } from "../deal/dealSide";
import { changesOf, contractTerms, mayAgreeTerms, mayProposeTerms } from "./termsRules";

/** What the contractor has asked to change about the deal, and what the customer answered. */
export function ContractChanges({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  // Both must hold: the user's permission and a deal whose state and side admit a proposal.
  const mayPropose = useCan()("exchange:offer") && mayProposeTerms(request);
  const changes = changesOf(request);
  // The heading is kept for a contractor who has no changes yet but may propose one, as the button
  // stands under it.
  if (changes.length === 0 && !mayPropose) return null;
  return (
    <Group gap="sm">
      <Text style={text.label}>Изменение условий</Text>
      {changes.map((change) => (
        <Card key={change.id} frame={change.status === "PENDING" ? "warn" : "iron"}>
          <Lines of={[contractTerms(change), change.comment, statusLine(change)]} />
          {change.status === "PENDING" && <Answer request={request} change={change} />}
        </Card>
      ))}
      {mayPropose && (
        <PrimaryButton
          secondary
          title="Изменить сумму или срок"
          onPress={() => router.push(requestScreenPath(request.id, "terms"))}
        />
      )}
    </Group>
  );
}

/**
 * Statuses not named here get no tone.
 */
const TONES: Partial<Record<ContractChange["status"], keyof Palette>> = { PENDING: "warn", ACCEPTED: "safe" };

/**
 * Joins the status label and who decided, then adds the comment after a colon if there is one.
 */
function statusLine({ status, decidedBy, decisionComment }: ContractChange) {
  const decided = dots(CONTRACT_CHANGE_STATUS_LABELS[status], decidedBy);
  return {
    text: decisionComment ? `${decided}: ${decisionComment}` : decided,
    kind: "secondary" as const,
    tone: TONES[status],
  };
}

/** The customer decides; until then the contractor may take his question back. */
function Answer({ request, change }: { request: RequestDetail; change: ContractChange }) {
  const can = useCan();
  const { id, number } = request;
  // The address of this one change: DELETE withdraws it, and `/accept` below it agrees to it.
  const path = at("requests", id, "contract-changes", change.id);
  // Looks for this very change with the wanted status in the request's detail. Matching by id
  // matters, as an older change of the same deal may have that status already.
  const ends = (status: ContractChange["status"]) =>
    becomes(requestDetail(id), (seen) =>
      changesOf(seen).some((known) => known.id === change.id && known.status === status),
    );
  // The contractor's branch ends here, with or without the permission, so the customer's buttons
  // below can't reach him.
  if (dealSide(request) === "contractor") {
    return (
      can("exchange:offer") && (
        <ChangeButton
          secondary
          title="Отозвать"
          send={() => api(path, { method: "DELETE" })}
          taken={() => ends("WITHDRAWN")}
          refresh={[["requests"]]}
          refused={["Не отозвано", "Проверьте связь и повторите"]}
        />
      )
    );
  }
  // Without this permission the other side sees the change but no buttons.
  if (!can("exchange:publish")) return null;
  // Agreeing is hidden once `mayAgreeTerms` says no, which happens when the contractor's act is
  // there. Refusing remains, and the change's id goes along so that the terms screen opens as a
  // refusal.
  return (
    <>
      {mayAgreeTerms(request) && (
        <ChangeButton
          title="Согласовать"
          ask={() => ({
            title: "Согласовать новые условия?",
            text: `${contractTerms(change)}. Попадут в заявку и в акт исполнителя.`,
            yes: "Согласовать",
          })}
          send={() => api(`${path}/accept`, { method: "POST" })}
          taken={() => ends("ACCEPTED")}
          refresh={[["requests"]]}
          refused={["Не согласовано", "Проверьте связь и повторите"]}
          done={() =>
            void tell("Согласовано", `Новые условия по заявке ${number} — в заявке и в акте исполнителя`)
          }
        />
      )}
      <PrimaryButton
        secondary
        title="Отклонить"
        onPress={() => router.push(requestScreenPath(id, "terms", { reject: change.id }))}
      />
    </>
  );
}
