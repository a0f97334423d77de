import { Text } from "react-native";
import { useTheme } from "./theme";

/** Why something did not work, where the user is looking. */
export function ErrorText({ text: message }: { text: string }) {
  const { colors, text } = useTheme();
  return (
    <Text role="alert" style={[text.secondary, { color: colors.crit }]}>
      {message}
    </Text>
  );
}
