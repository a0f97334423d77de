import { Pressable, StyleSheet, Text, View } from "react-native";
import type { ExchangeListing } from "@/model/exchange/listings";
import { Lines } from "@/ui/Lines";
import { radius, spacing, themed, useTheme } from "@/ui/theme";
import { cardTexts } from "./cardRules";

interface Props {
  listing: ExchangeListing;
  /** The list's present time. */
  now: Date;
  onPress(): void;
}

/** A customer's request in the contractors' feed. */
export function ListingCard({ listing, now, onPress }: Props) {
  const { colors, text } = useTheme();
  const painted = makePaint(colors);
  const { above, below, price, offers } = cardTexts(listing, now);
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.card, pressed ? painted.pressed : painted.card]}
    >
      <Lines of={above} />
      <Text style={text.heading}>{listing.title}</Text>
      <Lines of={below} />
      <View style={styles.foot}>
        <Text style={text.body}>{price}</Text>
        <Text style={[text.caption, styles.offers]}>{offers}</Text>
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.sm, padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
  foot: { flexDirection: "row", flexWrap: "wrap", alignItems: "baseline", columnGap: spacing.md },
  offers: { flexGrow: 1, textAlign: "right" },
});

const makePaint = themed((colors) => ({
  card: { borderColor: colors.iron, backgroundColor: colors.steel },
  pressed: { borderColor: colors.iron, backgroundColor: colors.iron },
}));
