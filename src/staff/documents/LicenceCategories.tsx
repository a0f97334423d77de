/*
 * Draws the licence categories as a row of checkboxes over the form's `categories` field. It keeps
 * no state of its own: the field holds all categories as one text, which is read into a list for
 * display and rewritten on each tap. The new text comes back through the form and redraws the
 * boxes.
 */
import { StyleSheet, Text, View } from "react-native";
import { PERMIT_CATEGORIES } from "@/model/staff/permits";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { noteKeystroke } from "@/ui/keystrokes";
import { Tap } from "@/ui/Tap";
import { radius, spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { readCategories, withCategory } from "./staffDocumentRules";

export function LicenceCategories({ of: form }: { of: FormStore<"categories"> }) {
  const { colors, text } = useTheme();
  // Follows this one field, so the boxes stay in step with whatever fills it.
  const typed = useRule(form, ({ categories }) => categories);
  const held = readCategories(typed);
  return (
    <Group>
      <Text style={text.secondary}>Категории — по удостоверению</Text>
      <View style={styles.row}>
        {PERMIT_CATEGORIES.map((category) => {
          const isHeld = held.includes(category);
          return (
            <Tap
              key={category}
              role="checkbox"
              aria-checked={isHeld}
              aria-label={`Категория ${category}`}
              onPress={() => {
                noteKeystroke();
                // Built from the text of the current render, so the other categories held are
                // carried over.
                form.fill({ categories: withCategory(typed, category) });
              }}
              style={[
                styles.category,
                { borderColor: isHeld ? colors.blaze : colors.iron, backgroundColor: colors.steel },
              ]}
            >
              <Text style={[text.body, isHeld && { color: colors.blazeText }]}>{category}</Text>
            </Tap>
          );
        })}
      </View>
    </Group>
  );
}

/**
 * The border is equally wide in both states and only its colour changes, so a tap does not move
 * the neighbours.
 */
const styles = StyleSheet.create({
  row: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  category: {
    width: TAP_SIZE,
    height: TAP_SIZE,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: radius.md,
  },
});
