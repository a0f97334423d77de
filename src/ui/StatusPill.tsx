/*
 * Draws small framed labels for states. `StatusPill` works out its text from the status and the
 * user's role and its colour from the status and the scheme, `PrepaymentPill` has a fixed text in
 * the theme's warning colour, and both hand the drawing to `Pill`.
 */
import { StyleSheet, Text, View } from "react-native";
import { useSession } from "@/core/session";
import { FONT } from "./fonts";
import { type PillStatus, statusPillColor, statusPillText } from "./statusPillRules";
import { radius, themed, useTheme } from "./theme";

/** A request's status. */
export function StatusPill(props: PillStatus) {
  const { scheme } = useTheme();
  const { user } = useSession();
  // Without a user the role is undefined, and the text is worked out from the status alone.
  return <Pill text={statusPillText(props, user?.role)} color={statusPillColor(props, scheme)} />;
}

export function PrepaymentPill() {
  const { colors } = useTheme();
  return <Pill text="Ожидает оплаты" color={colors.warn} testID="awaiting-prepayment" />;
}

interface PillProps {
  text: string;
  /** Six-digit hex. */
  color: string;
  testID?: string;
}

/** A short state in a frame of its colour. */
export function Pill({ text, color, testID }: PillProps) {
  const painted = makePaint(color);
  return (
    <View testID={testID} style={[styles.pill, painted.pill]}>
      <Text style={[styles.text, painted.text]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    alignSelf: "flex-start",
    paddingHorizontal: 7,
    paddingVertical: 3,
    borderWidth: 1,
    borderRadius: radius.sm,
  },
  text: { fontFamily: FONT.monoMedium, fontSize: 10, letterSpacing: 0.8, textTransform: "uppercase" },
});

/**
 * The frame and the text take the colour as it is; the background adds two hex digits of opacity,
 * about a tenth: "#FF0000" gives "#FF00001A". A short hex or a named colour would make no valid
 * background.
 */
const makePaint = themed((color: string) => ({
  pill: { borderColor: color, backgroundColor: `${color}1A` },
  text: { color },
}));
