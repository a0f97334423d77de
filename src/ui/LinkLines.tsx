import { type Href, router } from "expo-router";
import { StyleSheet } from "react-native";
import { type Line, Lines } from "./Lines";
import { Tap } from "./Tap";
import { TAP_SIZE } from "./theme";

interface Props {
  of: readonly Line[];
  to: Href | undefined;
}

/** Lines about one record, which open its screen as a whole. */
export function LinkLines({ of: lines, to }: Props) {
  if (!to) return <Lines of={lines} />;
  return (
    <Tap role="link" onPress={() => router.push(to)} style={styles.tap}>
      <Lines of={lines} />
    </Tap>
  );
}

const styles = StyleSheet.create({ tap: { minHeight: TAP_SIZE, justifyContent: "center" } });
