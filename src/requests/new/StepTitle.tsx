/*
 * Draws a step's heading and, below it, what was chosen earlier; an empty string counts as nothing
 * and draws no second line.
 */
import { Text, View } from "react-native";
import { spacing, useTheme } from "@/ui/theme";

interface Props {
  title: string;
  /** What has been chosen before. */
  chosen?: string;
}

export function StepTitle({ title, chosen }: Props) {
  const { text } = useTheme();
  return (
    <View style={{ gap: spacing.xs }}>
      <Text role="heading" style={text.title}>
        {title}
      </Text>
      {!!chosen && <Text style={text.secondary}>{chosen}</Text>}
    </View>
  );
}
