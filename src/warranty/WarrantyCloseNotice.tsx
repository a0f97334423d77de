import { router } from "expo-router";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { openClaimDraft } from "./claimForms";
import { warrantyCloseHint, warrantyCloseText } from "./closeGate";

interface Props {
  request: Pick<RequestDetail, "id" | "editable">;
  issues: readonly string[];
}

/** Stands in place of the close button. */
export function WarrantyCloseNotice({ request: { id, editable }, issues }: Props) {
  const { colors, text } = useTheme();
  const { claimWrite } = abilitiesOf(useSession().user);
  const hint = warrantyCloseHint(issues);
  return (
    <>
      <Text style={[text.secondary, { color: colors.warn }]}>{warrantyCloseText(hint)}</Text>
      {hint.claim === "create" && claimWrite && (
        <PrimaryButton secondary title="Подать рекламацию" onPress={() => openClaimDraft(id)} />
      )}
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
