/*
 * Draws one day of an engineer's load as a card: its state, a bar, the requests due, other work
 * and the actions. The wording comes from `dayState` and `dayNotes`, and the card decides which
 * parts appear. Whether the editor is open is held by the parent and passed through to
 * `DayActions`, whose key changes with it and so mounts it anew.
 */
import { router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import { Tap } from "@/ui/Tap";
import { radius, spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";
import { dayLabel } from "../dayLabel";
import { isOverloaded, loadRatio } from "../dayLoad";
import type { EngineerDay } from "../engineerDays";
import { DayActions } from "./DayActions";
import { dayNotes, dayRequestLine, dayState, isWorkingDay } from "./dayRules";

interface Props {
  day: EngineerDay;
  /** With which the days on screen were asked for. */
  from: string | null;
  /** The hours of a usual day. */
  usual: string;
  /**
   * The parent owns this state and can keep a single card open at a time.
   */
  isOpen: boolean;
  toggle(): void;
  close(): void;
}

export function DayCard({ day, from, usual, isOpen, toggle, close }: Props) {
  const { colors, text, tone } = useTheme();
  const isLarge = useLargeText();
  const state = dayState(day);
  // `estimate` and `outside` may be null, and their lines are then left out. `isFree` needs a
  // working day with no requests and no extra hours, so a day off without work is not called free.
  const { estimate, outside, isFree } = dayNotes(day);
  // An overloaded day gets the critical colour here and again in its bar. For an absence or a day
  // off the bar is left out, and the heading gives the reason instead.
  const border = isOverloaded(day) ? colors.crit : colors.iron;
  return (
    <View style={[styles.card, { backgroundColor: colors.steel, borderColor: border }]}>
      <View style={styles.head}>
        <Text role="heading" style={text.heading}>
          {dayLabel(day.date)}
        </Text>
        <Text style={[text.secondary, styles.state, tone[state.tone]]}>{state.text}</Text>
      </View>
      {isWorkingDay(day) && <LoadBar day={day} />}
      {estimate && <Text style={text.caption}>{estimate}</Text>}
      {day.requests.map((request) => (
        <Tap key={request.id} onPress={() => router.push(requestPath(request.id))} style={styles.request}>
          <Text style={text.mono}>{dayRequestLine(request)}</Text>
          <Text numberOfLines={isLarge ? 2 : 1} style={text.body}>
            {request.title}
          </Text>
        </Tap>
      ))}
      {outside && <Text style={text.secondary}>{outside}</Text>}
      {isFree && <Text style={[text.secondary, tone.safe]}>Свободен</Text>}
      {/* Each opening of the editor begins with what is stored, and without old errors. */}
      <DayActions
        key={String(isOpen)}
        day={day}
        from={from}
        usual={usual}
        isOpen={isOpen}
        toggle={toggle}
        close={close}
      />
    </View>
  );
}

/**
 * Expects a working day, which the card checks first; a day off has a capacity of 0 and so no
 * meaningful share to draw.
 */
function LoadBar({ day }: { day: EngineerDay }) {
  const { colors } = useTheme();
  // The ratio is capped at 1 so that the bar never grows past its track: 0.75 gives 75%, and 1.125
  // gives 100%. The overload itself is told by the colour.
  const filled = Math.round(Math.min(1, loadRatio(day)) * 100);
  const color = isOverloaded(day) ? colors.crit : colors.blaze;
  return (
    <View style={[styles.bar, { backgroundColor: colors.iron }]}>
      <View style={[styles.filled, { width: `${filled}%`, backgroundColor: color }]} />
    </View>
  );
}

/**
 * The track hides its overflow, so the square-ended filling follows the rounded corners. A request
 * row keeps at least `TAP_SIZE` in height to stay easy to press.
 */
const styles = StyleSheet.create({
  card: {
    gap: spacing.sm,
    padding: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  head: { flexDirection: "row", alignItems: "baseline", gap: spacing.md },
  state: { flex: 1, textAlign: "right" },
  bar: { height: 4, borderRadius: 2, overflow: "hidden" },
  filled: { height: 4 },
  request: { minHeight: TAP_SIZE, justifyContent: "center" },
});
