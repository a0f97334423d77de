/*
 * Renders one review for both sides of a deal and for the rating's unfolded list. Stars, customer
 * and date share the first line; the comment, the answer and the notice of hiding follow when
 * present. A hidden review keeps its text on screen and gains a warning that it no longer counts
 * towards the rating.
 */
import { Text } from "react-native";
import type { ContractorReview } from "@/model/exchange/exchangeDeals";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { useTheme } from "@/ui/theme";
import { stars } from "./stars";

/** A customer's review of a contractor, with the contractor's answer. */
export function ReviewView({ review }: { review: ContractorReview }) {
  const { text, tone } = useTheme();
  const { rating, comment, customer, createdAt, reply, hidden } = review;
  return (
    <Group>
      <Text style={[text.body, tone.blazeText]}>
        {stars(rating)} <Text style={text.caption}>{dots(customer, formatDate(createdAt))}</Text>
      </Text>
      <Lines
        of={[
          comment,
          reply && { text: `Ответ исполнителя: ${reply}`, kind: "secondary" },
          hidden && {
            text: `Скрыт владельцем платформы: ${hidden.reason}. В оценку не входит`,
            kind: "secondary",
            tone: "warn",
          },
        ]}
      />
    </Group>
  );
}
