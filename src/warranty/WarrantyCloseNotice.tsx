/*
 * Tells why a request under warranty cannot be closed yet and offers ways on from there. One hint,
 * worked out from `issues`, gives both the warning text and the offer to file a claim, so the two
 * cannot disagree. The buttons lead to the claim form or to the request's edit screen; nothing is
 * changed here.
 */
import { router } from "expo-router";
import type { ReactNode } from "react";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { openClaimDraft } from "./claimForms";
import { warrantyCloseHint, warrantyCloseText } from "./closeGate";

interface Props {
  request: Pick<RequestDetail, "id" | "editable">;
  issues: readonly string[];
  /** Buttons that stand beside its own. */
  children?: ReactNode;
}

/** Stands in place of the close button. */
export function WarrantyCloseNotice({ request: { id, editable }, issues, children }: Props) {
  const { colors, text } = useTheme();
  // The hint alone does not bring the claim button: the user must also hold the right to write
  // claims. Without it the text still stands, only the button is left out.
  const { claimWrite } = abilitiesOf(useSession().user);
  const hint = warrantyCloseHint(issues);
  return (
    <>
      <Text maxFontSizeMultiplier={1.3} style={[text.secondary, { color: colors.warn }]}>
        {warrantyCloseText(hint)}
      </Text>
      <SideBySide buttons>
        {hint.claim === "create" && claimWrite && (
          <PrimaryButton secondary title="Подать рекламацию" onPress={() => openClaimDraft(id)} />
        )}
        {editable && (
          <PrimaryButton
            secondary
            title="Сменить вид работ"
            onPress={() => router.push(requestScreenPath(id, "edit"))}
          />
        )}
        {children}
      </SideBySide>
    </>
  );
}
