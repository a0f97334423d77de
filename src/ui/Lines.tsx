import { type Href, router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { openLink } from "@/device/links";
import { unbroken } from "@/model/text/texts";
import type { Palette } from "./palettes";
import { Tap } from "./Tap";
import { spacing, TAP_SIZE, useTheme } from "./theme";

interface Words {
  text: string;
  kind?: "heading" | "body" | "secondary" | "caption" | "mono";
  tone?: keyof Palette;
}

export interface RichLine extends Words {
  /** At the line's end, and of its kind unless it names one. See `besideEachOther` for when it stands below. */
  value?: string | Words | false;
  /** How the text begins, where that tells it from others like it. */
  mark?: string;
  /** A screen of the app, or an address outside it ("tel:", "https:"). */
  to?: Href;
  press?(): void;
  testID?: string;
}

/** Plain text beside a link. The link's tap area reaches over it, so that they stand as close as two texts do. */
interface Beside {
  textAbove?: boolean;
  textBelow?: boolean;
}

/** A line to show; whatever is empty drops out. */
export type Line = string | RichLine | false | null | undefined | "";

interface Props {
  of: readonly Line[];
  /** Beside each other, for a few short ones to tap. */
  across?: boolean;
  /** What stands above them is plain text. */
  belowText?: boolean;
}

/** Draws the lines that a rule returns. */
export function Lines({ of: lines, across, belowText }: Props) {
  const shown = lines.filter(hasText);
  if (shown.length === 0) return null;
  const reaches = belowText && isLink(shown[0]);
  return (
    <View
      style={[
        across ? styles.across : styles.lines,
        reaches && styles.reaching,
        reaches && across && styles.rows,
      ]}
    >
      {shown.map((line, index) => (
        <OneLine
          // Lines have no identity of their own: their order is what a rule gives.
          // biome-ignore lint/suspicious/noArrayIndexKey: see above
          key={index}
          {...(typeof line === "string" ? { text: line } : line)}
          textAbove={across || index === 0 ? reaches : !isLink(shown[index - 1])}
          textBelow={!across && index < shown.length - 1 && !isLink(shown[index + 1])}
        />
      ))}
    </View>
  );
}

const hasText = (line: Line): line is string | RichLine =>
  !!line && (typeof line === "string" || line.text !== "");

const isLink = (line: Line) => !!line && typeof line !== "string" && !!(line.press || line.to);

function open(to: Href) {
  if (typeof to === "string" && /^[a-z]+:/i.test(to)) openLink(to).catch(() => {});
  else router.push(to);
}

/** A line alone, where its holder spaces it like its other parts. */
export function OneLine({
  text: words,
  kind = "body",
  tone,
  mark = "",
  value,
  to,
  press,
  testID,
  textAbove,
  textBelow,
}: RichLine & Beside) {
  const { text, tone: tones, isLarge } = useTheme();
  const action = press ?? (to && (() => open(to)));
  const color = tone ?? (action && "blazeText");
  const end = value ? (typeof value === "string" ? { text: value } : value) : undefined;
  const endKind = end?.kind ?? kind;
  const beside = end && !isLarge && besideEachOther(words, end.text);
  const start = (
    <Text
      testID={action ? undefined : testID}
      style={[
        text[kind],
        color && tones[color],
        beside && [beside.text, isSmall(kind) && !isSmall(endKind) && styles.low],
      ]}
    >
      {!!mark && <Text style={text.mark}>{mark}</Text>}
      {unbroken(words.slice(mark.length))}
    </Text>
  );
  const line = end ? (
    <View style={beside && styles.row}>
      {start}
      <Text
        style={[
          text[endKind],
          end.tone && tones[end.tone],
          beside && [beside.value, isSmall(endKind) && !isSmall(kind) && styles.low],
        ]}
      >
        {unbroken(end.text)}
      </Text>
    </View>
  ) : (
    start
  );
  if (!action) return line;
  const tap = textAbove ? (textBelow ? styles.amid : styles.under) : textBelow ? styles.over : styles.tap;
  return (
    // Without the press event: a change would take it as what the user entered.
    <Tap role={to ? "link" : "button"} testID={testID} onPress={() => action()} style={tap}>
      {line}
    </Tap>
  );
}

/** More letters than half a line takes. */
const LONG = 22;

/**
 * A short text keeps its width beside a long one. Two long ones would squeeze each other: they stand below each other,
 * as all do with large letters.
 */
function besideEachOther(text: string, value: string) {
  if (value.length <= LONG) return { text: styles.rest, value: styles.shortValue };
  return text.length <= LONG ? { text: styles.shortText, value: styles.restValue } : null;
}

const isSmall = (kind: Words["kind"]) => kind === "caption" || kind === "mono";

/** Half the height that a line of text lacks to a tap area. Two links with one small line between them never meet. */
const REACH = 11;
// Beside each other, a long one with large letters would leave the screen.
const tap = { maxWidth: "100%", minHeight: TAP_SIZE } as const;
const upwards = { paddingTop: REACH, marginTop: -REACH, zIndex: 1 } as const;
const downwards = { paddingBottom: REACH, marginBottom: -REACH, zIndex: 1 } as const;

const styles = StyleSheet.create({
  lines: { gap: spacing.xs },
  across: { flexDirection: "row", flexWrap: "wrap", columnGap: spacing.xl },
  tap: { ...tap, justifyContent: "center" },
  under: { ...tap, justifyContent: "flex-start", ...upwards },
  over: { ...tap, justifyContent: "flex-end", ...downwards },
  amid: { ...tap, justifyContent: "center", ...upwards, ...downwards },
  // Taps count within their holder alone.
  reaching: upwards,
  rows: { rowGap: REACH },
  row: { flexDirection: "row", alignItems: "flex-start", gap: spacing.md },
  rest: { flex: 1 },
  shortText: { flexShrink: 0, maxWidth: "50%" },
  restValue: { flex: 1, textAlign: "right" },
  shortValue: { flexShrink: 0, maxWidth: "60%", textAlign: "right" },
  // On one line with the larger letters beside it.
  low: { paddingTop: spacing.xs },
});
