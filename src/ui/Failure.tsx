import { Text } from "react-native";
import { spacing, useTheme } from "./theme";

/** The message of the first of these changes and queries that failed. */
export function Failure({ of: sources }: { of: { error: Error | null }[] }) {
  const { colors, text } = useTheme();
  const failed = sources.find((source) => source.error);
  if (!failed?.error) return null;
  return (
    <Text role="alert" style={[text.secondary, { color: colors.crit, marginTop: spacing.md }]}>
      {failed.error.message}
    </Text>
  );
}
