/*
 * Chooses between two views of the same review. On a request with a contractor the customer sees
 * his own review, or a way to leave one; on a request that came from a source the contractor sees
 * it with his ways to answer. What may be done comes from the rules in reviewRules combined with
 * the user's rights, and the buttons merely open the review screen in the matching mode.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import { COMPLAINT_STATUS_LABELS } from "@/model/exchange/exchange";
import type { RequestContractorInfo, RequestSourceInfo } from "@/model/exchange/exchangeDeals";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { formatDate } from "@/model/time/dates";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { ReviewView } from "./ReviewView";
import { answersTo, mayReview } from "./reviewRules";

/** What the customer says of the contractor's work once the deal is over, and how the contractor answers. */
export function ReviewSection({ request: { id, status, contractor, source } }: { request: RequestDetail }) {
  // The contractor side is tested first, so a request that has both shows the customer's view.
  // That view waits for the request to be closed, whereas the contractor's depends on a review
  // being there.
  if (contractor) return status === "CLOSED" && <OwnReview requestId={id} deal={contractor} />;
  return source && <CustomersReview requestId={id} deal={source} />;
}

function OwnReview({ requestId, deal }: { requestId: string; deal: RequestContractorInfo }) {
  const { text } = useTheme();
  const mayPublish = useCan()("exchange:publish");
  const now = useMinute();
  const { review, reviewBlocked } = deal;
  // A user who can't publish has nothing to do here until a review exists.
  if (!review && !mayPublish) return null;
  // Without a review the section shows the reason it is blocked, if there is one. The button needs
  // that reason to be null and, for an existing review, an editableUntil later than now; at that
  // very moment the edit is already closed.
  return (
    <Group gap="sm">
      <Text style={text.label}>Отзыв об исполнителе</Text>
      {review ? (
        <ReviewView review={review} />
      ) : (
        <Lines of={[reviewBlocked && { text: reviewBlocked, kind: "secondary" }]} />
      )}
      {mayPublish && mayReview(deal, now) && (
        <PrimaryButton
          secondary
          title={review ? `Изменить отзыв · до ${formatDate(review.editableUntil)}` : "Оставить отзыв"}
          onPress={() => router.push(requestScreenPath(requestId, "review"))}
        />
      )}
    </Group>
  );
}

function CustomersReview({ requestId, deal }: { requestId: string; deal: RequestSourceInfo }) {
  const { text } = useTheme();
  const mayOffer = useCan()("exchange:offer");
  const { review, reviewComplaint: complaint } = deal;
  if (!review) return null;
  // Replying ends with the first reply. Complaining is ruled out while a complaint is open or once
  // the review is hidden, but is possible again after one was decided and the review stayed.
  const { reply, complain } = answersTo(deal);
  const open = (mode: "reply" | "complain") => router.push(requestScreenPath(requestId, "review", { mode }));
  // Starts with its own dash, so a complaint without a comment on the decision leaves nothing
  // dangling after the status.
  const decision = complaint?.decisionComment ? ` — ${complaint.decisionComment}` : "";
  return (
    <Group gap="sm">
      <Text style={text.label}>Отзыв заказчика</Text>
      <ReviewView review={review} />
      <Lines
        of={[
          complaint && {
            text: `Жалоба: ${COMPLAINT_STATUS_LABELS[complaint.status]}${decision}`,
            kind: "secondary",
          },
        ]}
      />
      {mayOffer && (
        <SideBySide buttons>
          {reply && <PrimaryButton secondary title="Ответить" onPress={() => open("reply")} />}
          {complain && (
            <PrimaryButton secondary title="Пожаловаться на отзыв" onPress={() => open("complain")} />
          )}
        </SideBySide>
      )}
    </Group>
  );
}
