import { type Href, router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { openLink } from "@/device/links";
import { unbroken } from "@/model/text/texts";
import type { Palette } from "./palettes";
import { Tap } from "./Tap";
import { spacing, TAP_SIZE, useTheme } from "./theme";

export interface RichLine {
  text: string;
  kind?: "heading" | "body" | "secondary" | "caption" | "mono";
  tone?: keyof Palette;
  /** How the text begins, where that tells it from others like it. */
  mark?: string;
  /** A screen of the app, or an address outside it ("tel:", "https:"). */
  to?: Href;
  press?(): void;
  testID?: string;
}

/** A line to show; whatever is empty drops out. */
export type Line = string | RichLine | false | null | undefined | "";

interface Props {
  of: readonly Line[];
  /** Beside each other, for a few short ones to tap. */
  across?: boolean;
}

/** Draws the lines that a rule returns. */
export function Lines({ of: lines, across }: Props) {
  const shown = lines.filter(hasText);
  if (shown.length === 0) return null;
  return (
    <View style={across ? styles.across : styles.lines}>
      {shown.map((line, index) => (
        // Lines have no identity of their own: their order is what a rule gives.
        // biome-ignore lint/suspicious/noArrayIndexKey: see above
        <OneLine key={index} {...(typeof line === "string" ? { text: line } : line)} />
      ))}
    </View>
  );
}

const hasText = (line: Line): line is string | RichLine =>
  !!line && (typeof line === "string" || line.text !== "");

function open(to: Href) {
  if (typeof to === "string" && /^[a-z]+:/i.test(to)) openLink(to).catch(() => {});
  else router.push(to);
}

function OneLine({ text: content, kind = "body", tone, mark = "", to, press, testID }: RichLine) {
  const { colors, text } = useTheme();
  const action = press ?? (to && (() => open(to)));
  const color = tone ? colors[tone] : action && colors.blazeText;
  const line = (
    <Text testID={action ? undefined : testID} style={[text[kind], color && { color }]}>
      {!!mark && <Text style={text.mark}>{mark}</Text>}
      {unbroken(content.slice(mark.length))}
    </Text>
  );
  if (!action) return line;
  return (
    // Without the press event: a change would take it as what the user entered.
    <Tap role={to ? "link" : "button"} testID={testID} onPress={() => action()} style={styles.tap}>
      {line}
    </Tap>
  );
}

const styles = StyleSheet.create({
  lines: { gap: spacing.xs },
  across: { flexDirection: "row", flexWrap: "wrap", columnGap: spacing.xl },
  tap: { minHeight: TAP_SIZE, justifyContent: "center" },
});
