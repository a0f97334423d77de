import { StyleSheet, Text, View } from "react-native";
import { shiftDay } from "@/model/time/days";
import { Tap } from "@/ui/Tap";
import { radius, spacing, TAP_SIZE, useTheme } from "@/ui/theme";

interface Props {
  /** The first day on the screen; none until it has loaded. */
  first: string | undefined;
  /** No day: the period that the server gives by itself, with today in it. */
  show(from: string | null): void;
}

/** Moves a calendar by a week. */
export function WeekButtons({ first, show }: Props) {
  const { colors, text, tone } = useTheme();
  const move = (days: number) => first && show(shiftDay(first, days));
  const buttons = [
    { title: "← Неделя", press: () => move(-7) },
    { title: "Сегодня", press: () => show(null) },
    { title: "Неделя →", press: () => move(7) },
  ];
  return (
    <View style={styles.row}>
      {buttons.map(({ title, press }) => (
        <Tap key={title} onPress={press} style={[styles.button, { borderColor: colors.plate }]}>
          <Text style={[text.body, tone.paper]}>{title}</Text>
        </Tap>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  button: {
    flexGrow: 1,
    minHeight: TAP_SIZE,
    alignItems: "center",
    justifyContent: "center",
    paddingHorizontal: spacing.md,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
