/*
 * Lets the user pick a rating by tapping a star, acting as a radio group for screen readers. The
 * value lives in the form store as text, like the form's other fields, and is read back as a
 * number.
 */
import { StyleSheet, Text, View } from "react-native";
import type { FormStore } from "@/ui/formStore";
import { noteKeystroke } from "@/ui/keystrokes";
import { Tap } from "@/ui/Tap";
import { TAP_SIZE, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { stars } from "./stars";

const RATINGS = [1, 2, 3, 4, 5];

/** One to five stars, kept as the number's text. */
export function StarChoice<Name extends string>({ of: form, name }: { of: FormStore<Name>; name: Name }) {
  const { tone } = useTheme();
  // An empty text becomes 0, so no radio is checked and five hollow stars show.
  const chosen = useRule(form, (typed) => Number(typed[name]));
  return (
    <View role="radiogroup" style={styles.stars}>
      {RATINGS.map((rating) => (
        <Tap
          key={rating}
          role="radio"
          aria-checked={rating === chosen}
          aria-label={`${rating} из 5`}
          onPress={() => {
            // Taps are reported as keystrokes too, since no text field does it here.
            noteKeystroke();
            form.fill({ [name]: String(rating) } as Parameters<typeof form.fill>[0]);
          }}
          style={styles.tap}
        >
          <Text style={[styles.star, tone.blazeText]}>{stars(chosen)[rating - 1]}</Text>
        </Tap>
      ))}
    </View>
  );
}

/**
 * With 3 chosen, stars gives ★★★☆☆, and the fourth tap target shows its fourth character, ☆.
 */
const styles = StyleSheet.create({
  stars: { flexDirection: "row" },
  tap: { minWidth: TAP_SIZE, minHeight: TAP_SIZE, alignItems: "flex-start", justifyContent: "center" },
  star: { fontSize: 32, lineHeight: 40 },
});
