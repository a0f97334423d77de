import { OneLine } from "./Lines";
import type { Palette } from "./palettes";

/** A line of a card: what it is, and its value. */
export function Row({ label, value, tone }: { label: string; value: string; tone?: keyof Palette }) {
  return <OneLine text={label} kind="caption" value={{ text: value, kind: "body", tone }} />;
}
