import { router } from "expo-router";
import { Text } from "react-native";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { warrantyCloseHint, warrantyCloseText } from "./closeGate";

interface Props {
  request: Pick<RequestDetail, "id" | "editable">;
  issues: readonly string[];
}

/** Stands in place of the close button. */
export function WarrantyCloseNotice({ request: { id, editable }, issues }: Props) {
  const { colors, text } = useTheme();
  return (
    <>
      <Text style={[text.secondary, { color: colors.warn }]}>
        {warrantyCloseText(warrantyCloseHint(issues))}
      </Text>
      {editable && (
        <PrimaryButton
          secondary
          title="Сменить вид работ"
          onPress={() => router.push(`/request/${id}/edit`)}
        />
      )}
    </>
  );
}
