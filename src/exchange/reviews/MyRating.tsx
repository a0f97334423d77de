/*
 * Shows a company its own rating. The query runs only with the right to make offers, and nothing
 * is drawn until a rating has arrived, so loading and failure leave no trace.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import { ownRating } from "../queries";
import { RatingLine } from "./RatingLine";

/** What customers think of the user's own company. */
export function MyRating() {
  const { text } = useTheme();
  const { data: rating } = useQuery({ ...ownRating(), enabled: useCan()("exchange:offer") });
  if (!rating) return null;
  return (
    <Group>
      <Text style={text.label}>Ваша оценка заказчиками</Text>
      <RatingLine rating={rating} />
    </Group>
  );
}
