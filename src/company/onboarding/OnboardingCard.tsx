/*
 * Shows a new company its first steps with a count of those done, and disappears when none are
 * left. The counts come from companyOnboarding, onboardingSteps turns them into an ordered list,
 * and each Step leads to the screen where it is dealt with. Those without company:write neither
 * load the counts nor see the card.
 */
import { useQuery } from "@tanstack/react-query";
import { type Href, router, useFocusEffect } from "expo-router";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { useCan } from "@/core/session";
import { Fold } from "@/ui/Fold";
import { Group } from "@/ui/Group";
import { Section } from "@/ui/Section";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { companyOnboarding } from "../queries";
import { type OnboardingStep, onboardingSteps } from "./onboardingSteps";

/** What a new company sets up first. It goes away by itself once everything is there. */
export function OnboardingCard() {
  const maySetUp = useCan()("company:write");
  const { data, refetch } = useQuery({ ...companyOnboarding(), enabled: maySetUp });
  useFocusEffect(() => {
    // refetch runs even for a disabled query, so the permission has to be asked here again.
    if (maySetUp) refetch();
  });
  // Without data or permission the list is empty, and the comparison below, 0 with 0, hides the
  // card just as it does when all steps are done.
  const steps = data && maySetUp ? onboardingSteps(data) : [];
  const done = steps.filter((step) => step.done).length;
  if (done === steps.length) return null;
  return (
    // Once there are requests, they come first.
    <Fold title={`Первые шаги · ${done} из ${steps.length}`} startsOpen={data?.requests === 0}>
      <Section>
        <Group>
          {steps.map((step, index) => (
            <Step key={step.code} step={step} place={index + 1} />
          ))}
        </Group>
      </Section>
    </Fold>
  );
}

/**
 * A finished step stays in its place, ticked and struck through, but loses its hint and can't be
 * pressed. The others show their number, counted from 1.
 */
function Step({ step: { title, hint, to, done }, place }: { step: OnboardingStep; place: number }) {
  const { colors, text } = useTheme();
  return (
    <Pressable
      role="link"
      aria-disabled={done}
      disabled={done}
      onPress={() => router.push(to as Href)}
      style={({ pressed }) => [
        styles.step,
        !done && styles.open,
        pressed && { backgroundColor: colors.iron },
      ]}
    >
      <View style={[styles.mark, { backgroundColor: done ? colors.safe : colors.plate }]}>
        <Text style={[text.caption, { color: done ? colors.void : colors.paper }]}>{done ? "✓" : place}</Text>
      </View>
      <View style={styles.words}>
        <Text style={done ? [text.secondary, styles.done] : text.body}>{title}</Text>
        {!done && <Text style={text.caption}>{hint}</Text>}
      </View>
    </Pressable>
  );
}

/**
 * In Step, open follows step in the style list, so its larger vertical padding wins. The mark's
 * radius is half of its 24-point side, which makes it a circle.
 */
const styles = StyleSheet.create({
  step: { flexDirection: "row", gap: spacing.md, paddingVertical: spacing.xs },
  // Only what can still be pressed takes the room of a finger.
  open: { minHeight: TAP_SIZE, paddingVertical: spacing.sm },
  mark: { width: 24, height: 24, alignItems: "center", justifyContent: "center", borderRadius: 12 },
  words: { flex: 1 },
  done: { textDecorationLine: "line-through" },
});
