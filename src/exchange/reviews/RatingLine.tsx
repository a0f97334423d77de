/*
 * Shows a rating as one line that unfolds the recent reviews. The open state lives in this
 * component, so it starts folded on each mount. The reviews come with the rating itself, so
 * unfolding needs no request of its own.
 */
import { useState } from "react";
import { StyleSheet, Text } from "react-native";
import type { ExchangeRating } from "@/model/exchange/listings";
import { ratingLabel } from "@/model/exchange/offers";
import { Card } from "@/ui/Card";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Tap } from "@/ui/Tap";
import { TAP_SIZE, useTheme } from "@/ui/theme";
import { ReviewView } from "./ReviewView";

/** A contractor's rating. A tap shows the latest reviews that it is made of. */
export function RatingLine({ rating }: { rating: ExchangeRating }) {
  const { text, tone } = useTheme();
  const [open, setOpen] = useState(false);
  // With no ratings there is nothing to unfold, so the label is plain text and not a tap target.
  // This return must stay below the hooks.
  if (rating.count === 0) return <Text style={text.caption}>{ratingLabel(rating)}</Text>;
  return (
    <Group gap="sm">
      <Tap aria-expanded={open} onPress={() => setOpen(!open)} style={styles.tap}>
        <Text style={[text.secondary, tone.blazeText]}>{ratingLabel(rating)}</Text>
      </Tap>
      {open && (
        <Card>
          <Entries of={rating.recent}>{(review) => <ReviewView review={review} />}</Entries>
        </Card>
      )}
    </Group>
  );
}

const styles = StyleSheet.create({ tap: { minHeight: TAP_SIZE, justifyContent: "center" } });
