import { useEffect, useState } from "react";
import { useSession } from "@/core/session";
import { type FormDraft, formDraftFile, loadFormDraft } from "@/sync/formDrafts";
import { Lines } from "@/ui/Lines";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useMachineParams } from "../useMachineParams";
import { ReportForm } from "./ReportForm";
import { REPORT_FIELDS, type TypedReport } from "./reportRules";
import { whenSent } from "./sendReport";

const FORM = "operator-report";

/** Tells the fleet's dispatchers that a machine broke down, or that its repair has not held. */
export function OperatorReportScreen() {
  const userId = useSession().user?.id;
  const { equipmentId, title, repeatForDowntimeId, previousNumber, checkAnswers } = useMachineParams();
  const subject = repeatForDowntimeId ?? equipmentId;
  const head = (
    <Lines
      of={[
        { text: title, kind: "heading" },
        previousNumber && `Повтор после ремонта · ${previousNumber}`,
        !equipmentId && "Не выбрана машина — откройте сообщение с её карточки на главной",
      ]}
    />
  );
  if (!userId || !equipmentId || !subject) return <Screen>{head}</Screen>;
  return (
    <WithDraft key={subject} userId={userId} subject={subject}>
      {(draft) => (
        <ReportForm
          userId={userId}
          draft={draft}
          draftFile={formDraftFile(FORM, userId, subject)}
          head={head}
          about={{ equipmentId, machine: title, repeatForDowntimeId, checkAnswers }}
        />
      )}
    </WithDraft>
  );
}

interface WithDraftProps {
  userId: string;
  subject: string;
  children(draft: FormDraft<keyof TypedReport> | null): React.ReactNode;
}

/** The form opens with what an earlier one left, so it waits for that. */
function WithDraft({ userId, subject, children }: WithDraftProps) {
  const [draft, setDraft] = useState<FormDraft<keyof TypedReport> | null>();
  useEffect(() => {
    // The form keeps what it has when the screen is returned to.
    void whenSent(formDraftFile(FORM, userId, subject))
      .then(() => loadFormDraft(FORM, userId, subject, REPORT_FIELDS))
      .then((stored) => setDraft((known) => (known === undefined ? stored : known)));
  }, [userId, subject]);
  return draft === undefined ? <Spinner /> : children(draft);
}
