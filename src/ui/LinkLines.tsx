import { type Href, router } from "expo-router";
import { StyleSheet } from "react-native";
import { type Line, Lines } from "./Lines";
import { Tap } from "./Tap";
import { TAP_SIZE } from "./theme";

export interface Linked {
  /** The first line, in the colour of links. */
  title?: string;
  of: readonly Line[];
  /** Without a screen to open they are plain lines. */
  to: Href | undefined;
}

/** Lines about one record, which open its screen as a whole. */
export function LinkLines({ title, of: lines, to }: Linked) {
  if (!to) return <Lines of={[title, ...lines]} />;
  return (
    <Tap role="link" onPress={() => router.push(to)} style={styles.tap}>
      <Lines of={[title && { text: title, tone: "blazeText" }, ...lines]} />
    </Tap>
  );
}

const styles = StyleSheet.create({ tap: { minHeight: TAP_SIZE, justifyContent: "center" } });
