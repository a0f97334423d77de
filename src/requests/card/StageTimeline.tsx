/*
 * Draws the stages of a request as a vertical line of markers with a title and a detail beside
 * each. StageTimeline keeps the order it is given and tells each row whether it is the last; the
 * row picks colours and text from the stage's state, and Marker draws the circle.
 */
import { StyleSheet, Text, View } from "react-native";
import Svg, { Path } from "react-native-svg";
import { unbroken } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { FONT } from "@/ui/fonts";
import { spacing, useTheme } from "@/ui/theme";
import type { Stage } from "./requestStages";

/**
 * Also the side of the drawing area for SIGNS. The Svg has no viewBox, so path units are the same
 * as layout units, and another size here needs the paths redrawn.
 */
const MARKER = 26;

export function StageTimeline({ stages }: { stages: readonly Stage[] }) {
  return (
    <View>
      {stages.map((stage, index) => (
        <StageRow key={stage.key} stage={stage} isLast={index === stages.length - 1} />
      ))}
    </View>
  );
}

/**
 * The connector belongs to the row above it: it is coloured safe when that row is done and plate
 * otherwise, so the line below the current stage is still unlit. The last row has neither a
 * connector nor the padding that makes room for one.
 */
function StageRow({ stage: { title, at, hint, state }, isLast }: { stage: Stage; isLast: boolean }) {
  const { colors, text } = useTheme();
  const color = {
    done: colors.paper,
    cancelled: colors.paper,
    current: colors.blazeText,
    todo: colors.smoke,
  };
  // A time wins over the hint; a stage that has both shows just its time.
  const detail = at ? formatDateTime(at) : hint;
  return (
    <View style={styles.row}>
      <View style={styles.track}>
        <Marker state={state} />
        {!isLast && (
          <View
            style={[styles.connector, { backgroundColor: state === "done" ? colors.safe : colors.plate }]}
          />
        )}
      </View>
      <View style={[styles.texts, !isLast && styles.apart]}>
        <Text style={[text.body, state !== "todo" && styles.reached, { color: color[state] }]}>{title}</Text>
        {detail && <Text style={text.mono}>{unbroken(detail)}</Text>}
      </View>
    </View>
  );
}

/**
 * Drawn within a square of 26: the tick runs from x 6 to x 20, which centres it on 13. The keys
 * are the two states that Marker narrows to before it looks up a path.
 */
const SIGNS = { done: "M6 13.5l4.5 4.5L20 8.5", cancelled: "M8 8l10 10M18 8L8 18" };

function Marker({ state }: { state: Stage["state"] }) {
  const { colors } = useTheme();
  if (state === "done" || state === "cancelled") {
    return (
      <View style={[styles.marker, { backgroundColor: state === "done" ? colors.safe : colors.crit }]}>
        <Svg width={MARKER} height={MARKER} fill="none" stroke={colors.steel} strokeWidth={2.5}>
          <Path d={SIGNS[state]} />
        </Svg>
      </View>
    );
  }
  const isCurrent = state === "current";
  return (
    <View
      style={[
        styles.marker,
        { backgroundColor: isCurrent ? colors.blaze : colors.iron },
        isCurrent && { boxShadow: `0 0 0 4px ${colors.blaze}33` },
      ]}
    >
      <View
        style={[
          isCurrent ? styles.dot : styles.smallDot,
          { backgroundColor: isCurrent ? colors.ink : colors.smoke },
        ]}
      />
    </View>
  );
}

/**
 * The padding between stages sits on the texts, not on the row. The track stretches to the height
 * of the texts, so the growing connector reaches the next marker without a gap.
 */
const styles = StyleSheet.create({
  row: { flexDirection: "row", gap: spacing.md },
  track: { alignItems: "center" },
  marker: {
    width: MARKER,
    height: MARKER,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: MARKER / 2,
  },
  dot: { width: 8, height: 8, borderRadius: 4 },
  smallDot: { width: 6, height: 6, borderRadius: 3 },
  connector: { flexGrow: 1, width: 2, minHeight: 18 },
  texts: { flex: 1 },
  apart: { paddingBottom: spacing.md },
  reached: { fontFamily: FONT.bodySemi },
});
