/*
 * Presents what the contractor reports as done and lets the customer return or accept it. The data
 * comes from two requests: `work` is the contractor's and supplies the report, parts, photos and
 * act, while `request` is the customer's and decides which actions are open. Acceptance loads the
 * visit reviews and holds the accept button back until none has pending remarks. Closing then
 * carries a version taken from the request's detail.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { downloadAct } from "@/media/documents";
import { PhotoStrip } from "@/media/PhotoStrip";
import type { RequestContractorInfo } from "@/model/exchange/exchangeDeals";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { withComma } from "@/model/text/decimals";
import { hideContacts } from "@/model/text/hiddenContacts";
import { formatHours } from "@/model/text/numbers";
import { AcceptanceReviewHistory } from "@/requests/acceptance/AcceptanceReviewHistory";
import { useAcceptanceReviews } from "@/requests/acceptance/queries";
import { pendingVisitRemarks } from "@/requests/acceptance/reviewRules";
import { requestDetail } from "@/requests/queries";
import { ChangeButton } from "@/ui/ChangeButton";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useFormVersion } from "@/ui/useFormVersion";

/**
 * Two different requests travel together here. Ids, transitions and versions must come from
 * `request`, because the API calls and routes below address the customer's record.
 */
interface Props {
  /** The customer's. */
  request: RequestDetail;
  /** The contractor's own request. */
  work: NonNullable<RequestContractorInfo["request"]>;
  /**
   * Affects only the report's text, which passes through `hideContacts`. The caller applies the
   * same flag to the phone buttons.
   */
  hideContactDetails: boolean;
}

/** What the contractor has done, and the customer's say about it. */
export function ContractorWork({ request, work, hideContactDetails }: Props) {
  const { text } = useTheme();
  // The act is downloaded under this customer's request id, although its number comes from the
  // contractor's work.
  const { id, availableTransitions } = request;
  const { engineerReport: report, engineerHours, parts, photos, act } = work;
  // Each block depends on its own data, so a report without photos or an act still shows. Hours
  // are tested against null, which lets a recorded zero appear.
  return (
    <>
      {report && (
        <Group>
          <Text style={text.label}>Отчёт исполнителя</Text>
          <Lines
            of={[
              hideContactDetails ? hideContacts(report) : report,
              engineerHours !== null && {
                text: `Трудозатраты ${formatHours(engineerHours)}`,
                kind: "secondary",
              },
            ]}
          />
        </Group>
      )}
      <Lines of={parts.map(({ name, quantity, unit }) => `${name} — ${withComma(quantity)} ${unit}`)} />
      {photos.length > 0 && <PhotoStrip photos={photos} label={() => "Фото исполнителя"} />}
      {act && (
        <ChangeButton
          secondary
          title="Акт исполнителя"
          taken="onPhone"
          send={() => downloadAct(id, act.number)}
        />
      )}
      {availableTransitions.includes("RETURN") && (
        <PrimaryButton
          secondary
          title="Вернуть исполнителю"
          onPress={() => router.push(requestScreenPath(id, "return"))}
        />
      )}
      <Acceptance request={request} />
    </>
  );
}

/** The works can be accepted once nothing is open about the contractor's visits. */
function Acceptance({ request }: { request: RequestDetail }) {
  // `availableTransitions` decides what is offered here; the status matters only for showing
  // reviews when closing is not yet possible.
  const { id, number, status, updatedAt, availableTransitions } = request;
  const mayClose = availableTransitions.includes("CLOSE");
  const mayReturn = availableTransitions.includes("RETURN");
  // In COMPLETED_BY_ENGINEER with RETURN but no CLOSE, the customer still gets the review history,
  // without an accept button. RETURN in any other status is not enough, and the component then
  // shows nothing.
  const isJudged = mayClose || (status === "COMPLETED_BY_ENGINEER" && mayReturn);
  // The second argument tells the query whether reviews are wanted at all, so a request that isn't
  // up for judgement passes false.
  const { data: reviews } = useAcceptanceReviews(id, isJudged);
  // Reviews that haven't loaded count as blocking. With `data` undefined the history is shown and
  // the accept button is disabled; an empty list has no pending remarks and frees it.
  const isBlocked = !reviews || pendingVisitRemarks(reviews).length > 0;
  // Pairs the request's `updatedAt` with the status, price and contractor's request that the
  // customer is agreeing to. The close call receives the resulting version as `ifMatch`, so it
  // must be sent through this wrapper and not directly.
  const withVersion = useFormVersion(
    requestDetail(id),
    (seen) => ({
      version: seen.updatedAt,
      sent: [seen.status, seen.contractor?.price, seen.contractor?.request],
    }),
    false,
  );
  // This return must stay below the hooks: React needs them called in the same order on each
  // render, and `isJudged` can change between renders.
  if (!isJudged) return null;
  return (
    <>
      {isBlocked && (
        <AcceptanceReviewHistory id={id} enabled signing version={updatedAt} canReturn={mayReturn} />
      )}
      {mayClose && (
        <ChangeButton
          title="Принять работы"
          disabled={isBlocked}
          ask={() => ({
            title: "Принять работы?",
            text: "Заявка закроется, акт исполнителя останется в ней.",
            yes: "Принять",
          })}
          send={() =>
            withVersion((ifMatch) =>
              api<RequestDetail>(at("requests", id, "close"), { method: "POST", ifMatch }),
            )
          }
          taken={() => becomes(requestDetail(id), (seen) => seen.status === "CLOSED")}
          refresh={[["requests"]]}
          refused={["Не получилось", "Работы не приняты"]}
          done={() => void tell("Работы приняты", `Заявка ${number} закрыта. Акт исполнителя — в заявке`)}
        />
      )}
    </>
  );
}
