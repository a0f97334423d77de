import { Text } from "react-native";
import { useTheme } from "@/ui/theme";
import { warrantyCloseHint, warrantyCloseText } from "./closeGate";

/** Stands in place of the close button. */
export function WarrantyCloseNotice({ issues }: { issues: readonly string[] }) {
  const { colors, text } = useTheme();
  return (
    <Text style={[text.secondary, { color: colors.warn }]}>
      {warrantyCloseText(warrantyCloseHint(issues))}
    </Text>
  );
}
