/*
 * Collects a breakdown report, restoring an earlier draft, and hands it to sendReport, which
 * either delivers it or keeps it on the phone. Typed values run through useDraft into the draft
 * file until a report is sent or kept; photos live only in this component's state. The sending is
 * noted under the draft file's name, so that a form opened meanwhile waits for it before it reads
 * the draft.
 */
import { type ReactNode, useState } from "react";
import { StyleSheet } from "react-native";
import { tell } from "@/device/dialogs";
import { PickedPhotos } from "@/media/PickedPhotos";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { OPERATOR_REPORT_MAX_PHOTOS, REPORT_LENGTH } from "@/model/operator/reportLimits";
import { formatDateTime } from "@/model/time/dates";
import { type FormDraft, formChanged } from "@/sync/formDrafts";
import { Banner } from "@/ui/Banner";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { Refusal } from "@/ui/Refusal";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useDraft } from "@/ui/useDraft";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import type { BreakdownReport } from "../reportOutbox";
import { EMPTY_REPORT, MACHINE_DOWN, reportOf, type TypedReport } from "./reportRules";
import { noteSending, type ReportOutcome, sendReport } from "./sendReport";

interface Props {
  userId: string;
  draft: FormDraft<keyof TypedReport> | null;
  /**
   * Must be the name that the screen passes to whenSent, or a reopened form would not wait for a
   * sending that is under way.
   */
  draftFile: string;
  /** What the report is about. */
  head: ReactNode;
  about: Pick<BreakdownReport, "equipmentId" | "machine" | "repeatForDowntimeId" | "checkAnswers">;
}

/**
 * Keyed by outcome, so a new ReportOutcome does not compile until it has its words.
 */
const TOLD: Record<ReportOutcome, readonly [title: string, text: string]> = {
  sent: ["Отправлено", "Диспетчер парка получил сообщение. Когда заведёт заявку, статус появится на главной"],
  kept: [
    "Нет связи — сообщение сохранено",
    "Оно уйдёт диспетчеру парка само, когда появится сеть. Не удаляйте приложение",
  ],
};

export function ReportForm({ userId, draft, draftFile, head, about }: Props) {
  const leave = useLeave();
  // Only a stored "no" survives as "no"; a missing or unknown answer becomes "yes", the same
  // default as in EMPTY_REPORT.
  const form = useForm(
    draft ? { ...draft.values, down: draft.values.down === "no" ? "no" : "yes" } : EMPTY_REPORT,
  );
  const [savedAt, setSavedAt] = useState(draft?.savedAt);
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  // Null while the values equal the empty report, so that an untouched form leaves no draft to
  // offer.
  const { finish } = useDraft(form, draftFile, (values) =>
    formChanged(values, EMPTY_REPORT) ? { values } : null,
  );
  const send = useChange({
    send: (report: BreakdownReport, { key }) => {
      // The draft is finished only after the report was sent or kept. When sendReport fails this
      // step is skipped, and what was typed remains.
      const sending = sendReport(report, userId, key).then(async (outcome) => {
        await finish();
        return outcome;
      });
      // Notes the whole chain, including finish: noting sendReport's promise alone would let a new
      // form load the draft just before it is cleared. sendReport separately notes the machine
      // when it stands.
      noteSending(draftFile, sending);
      return sending;
    },
    taken: "onPhone",
    refresh: [["operator"]],
    fields: ["description", "files"],
    refused: ["Не отправлено", "Проверьте связь и повторите"],
    done: async (outcome, report) => {
      // The temporary files can go in both outcomes, since a kept report has its own copies. This
      // must not move ahead of the sending, which still reads them.
      for (const { uri } of report.photos) void removeTemporary(uri);
      await tell(...TOLD[outcome]);
      leave();
    },
  });
  // Clearing savedAt takes the banner away. Photos stay, because they never came from the draft.
  const startAfresh = () => {
    form.fill(EMPTY_REPORT);
    setSavedAt(undefined);
  };
  return (
    <FormScreen
      of={form}
      body={(typed) => {
        // Null while the description is too short, and null is passed on, so there is no body to
        // send.
        const report = reportOf(typed);
        return report && { ...about, ...report, photos };
      }}
      lacks={({ description }) => [tooShort(description, REPORT_LENGTH.min, "что случилось")]}
      // Sent or kept it must not go again while its alert is open.
      change={{ ...send, busy: send.busy || send.ok }}
      save="Отправить диспетчеру парка"
    >
      {head}
      {savedAt && (
        <Banner
          tone="info"
          body={`Черновик от ${formatDateTime(savedAt)} — проверьте, добавьте фото и отправьте.`}
          action="Очистить черновик"
          onPress={startAfresh}
        />
      )}
      <FormField
        of={form}
        name="description"
        label="Что случилось"
        placeholder="Течь масла из-под стрелы, давление падает"
        multiline
        maxLength={REPORT_LENGTH.max}
        style={styles.description}
      />
      <FormChoice of={form} name="down" label="Машина стоит?" options={MACHINE_DOWN.choices} />
      <Group>
        <PickedPhotos
          photos={photos}
          onChange={setPhotos}
          limit={OPERATOR_REPORT_MAX_PHOTOS}
          label="Фото поломки"
        />
        <Refusal of="files" />
      </Group>
    </FormScreen>
  );
}

const styles = StyleSheet.create({ description: { minHeight: 110 } });
