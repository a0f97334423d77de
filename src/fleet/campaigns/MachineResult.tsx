/*
 * Shows one machine of a campaign: a link to it, its repair, the photo and note of its check, and
 * the state of a result that still waits on the phone. Two sources meet here, the machine from the
 * server's list and the operation from the phone's outbox. One form per campaign and machine is
 * kept in the shared map; while it is open, the editor replaces the record button and the
 * confirmation of a fix turns quiet.
 */
import { StyleSheet } from "react-native";
import { ask } from "@/device/dialogs";
import { AuthImage } from "@/media/AuthImage";
import type { CampaignMachine } from "@/model/fleet/campaigns";
import { Lines } from "@/ui/Lines";
import { LinkLines } from "@/ui/LinkLines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { radius } from "@/ui/theme";
import { CampaignRepair } from "./CampaignRepair";
import { ConfirmFix } from "./ConfirmFix";
import { machineLink, repairLines } from "./campaignTexts";
import { useInspectionOperation } from "./inspectionOutbox";
import { type OpenForms, useOpenForm } from "./openForms";
import { ResultEditor } from "./ResultEditor";
import { type ResultForm, resultForm } from "./resultForm";

const BEFORE_DELETING = {
  title: "Удалить результат?",
  text: "Он есть только на этом телефоне.",
  yes: "Удалить",
  no: "Оставить",
  destructive: true,
};

interface Props {
  campaignId: string;
  isClosed: boolean;
  machine: CampaignMachine;
  userId: string | undefined;
  mayWrite: boolean;
  forms: OpenForms<ResultForm>;
}

/** Where a machine stands in a campaign, and the result of its check. */
export function MachineResult({ campaignId, isClosed, machine, userId, mayWrite, forms }: Props) {
  const { id, result, photoUrl, repair } = machine;
  // The operation is a result not yet delivered. Without an error it is merely waiting; with one
  // it was refused and stays until it is discarded or recorded anew.
  const { operation, error, discard } = useInspectionOperation(campaignId, id, userId);
  // Both ids go into the key, because one machine may stand in several campaigns: "c1/m7" and
  // "c2/m7" have forms of their own.
  const editor = useOpenForm(forms, `${campaignId}/${id}`);
  // Blocks a second recording while the first is under way. An error lifts the block, so the user
  // can open the refused result and correct it.
  const isWaiting = !!operation && !error;
  const discardIfSure = async () => {
    if (await ask(BEFORE_DELETING)) discard();
  };
  // A closed campaign takes no more results, so isClosed hides the editor and its button. It does
  // not hide the linking of a repair or the confirmation of a fix, which may come after the
  // closing. The delete button goes while the editor is open, since that form may have been filled
  // from the very result it would delete.
  return (
    <Section>
      <LinkLines {...machineLink(machine)} />
      <CampaignRepair campaignId={campaignId} machine={machine} mayWrite={mayWrite} />
      <Lines of={repairLines(machine)} />
      {photoUrl && (
        <AuthImage
          url={photoUrl}
          thumb={false}
          fit="contain"
          style={styles.photo}
          accessibilityLabel="Фото осмотра"
        />
      )}
      <Lines
        of={[
          isWaiting && { text: "Результат ждёт отправки", tone: "warn" },
          error && { text: `Результат не отправлен · ${error}`, tone: "crit" },
        ]}
      />
      {error && !editor.form && (
        <PrimaryButton secondary title="Удалить неотправленный результат" onPress={discardIfSure} />
      )}
      <Lines of={[result?.note]} />
      {mayWrite && repair && <ConfirmFix campaignId={campaignId} machine={machine} isQuiet={!!editor.form} />}
      {mayWrite &&
        !isClosed &&
        (editor.form ? (
          <ResultEditor
            campaignId={campaignId}
            machine={machine}
            userId={userId}
            form={editor.form}
            close={editor.close}
          />
        ) : (
          <PrimaryButton
            secondary
            title="Записать результат проверки"
            disabled={isWaiting}
            onPress={() => editor.open(resultForm(machine, operation))}
          />
        ))}
    </Section>
  );
}

const styles = StyleSheet.create({
  photo: { width: "100%", aspectRatio: 4 / 3, borderRadius: radius.md },
});
