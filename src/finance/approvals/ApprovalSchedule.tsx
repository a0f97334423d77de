/*
 * Shows the deadline and deputy of one waiting decision and opens an editor to change them.
 * ApprovalSchedule owns the form and the edits, because Editor exists only while it is open. On
 * saving, the typed texts become a full body through scheduleBody, `edits.changed` narrows it to a
 * partial one, and `edits.send` supplies the body for the PUT. The approval queue then serves as
 * the proof that the change was kept.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { holds } from "@/core/taken";
import type { ApprovalScheduleInput } from "@/model/finance/approvals";
import { Form } from "@/ui/Form";
import type { FormStore } from "@/ui/formStore";
import { IsoDayField } from "@/ui/IsoDayField";
import { Lines } from "@/ui/Lines";
import { Picker } from "@/ui/Picker";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { useOneOpen } from "@/ui/useOneOpen";
import { useRule } from "@/ui/useRule";
import { type ApprovalItem, type ApprovalQueue, approvalQueue, type Delegate } from "./approvalRecords";
import {
  isSameDecision,
  isScheduled,
  type ScheduleTexts,
  scheduleBody,
  scheduleIn,
  scheduleLines,
  scheduleTexts,
} from "./approvalRules";

interface Props {
  item: ApprovalItem;
  delegates: readonly Delegate[];
}

type Edits = ReturnType<typeof useEdits<ApprovalQueue, ApprovalScheduleInput>>;

/** By when the decision is to be taken, and who takes it meanwhile. */
export function ApprovalSchedule({ item, delegates }: Props) {
  const editor = useOneOpen();
  // What was typed stays when the editor is closed and opened again.
  const form = useForm(scheduleTexts(item));
  const edits = useEdits({
    record: approvalQueue(),
    shown: scheduleIn(item),
    // Finds this decision in the queue and gives it the same shape as `shown`, so the two can be
    // compared field by field. A decision that has left the queue gives undefined.
    bodyIn: ({ items }) => {
      const now = items.find((one) => isSameDecision(item, one));
      return now && scheduleIn(now);
    },
    together: [["delegate"]],
  });
  return (
    <>
      <Lines of={scheduleLines(item)} />
      {editor.isOpen(item.id) ? (
        <Editor item={item} delegates={delegates} form={form} edits={edits} close={editor.close} />
      ) : (
        <PrimaryButton secondary title="Срок и замещение" onPress={() => editor.toggle(item.id)} />
      )}
    </>
  );
}

function Editor({
  item,
  delegates,
  form,
  edits,
  close,
}: Props & { form: FormStore<keyof ScheduleTexts>; edits: Edits; close(): void }) {
  const userId = useSession().user?.id;
  const pickers = useOneOpen();
  const save = useChange({
    // `sourceAt` is written after the spread, so the moment of the decision on the screen wins
    // over whatever the body carries.
    send: (changes: Partial<ApprovalScheduleInput>, { user }) =>
      edits.send(changes, (body) =>
        api<unknown>(at("approvals", item.kind, item.id, "schedule"), {
          method: "PUT",
          // The decision that is on the screen: for a newer one the server refuses.
          body: { ...body, sourceAt: item.waitingSince },
          user,
        }),
      ),
    // Only the fields in `changes` have to match, since it is partial. The decision must still be
    // in the queue: with no such entry, `some` gives false.
    taken: (changes) =>
      holds(approvalQueue(), ({ items }) => items.some((now) => isScheduled(item, now, changes))),
    refused: "here",
    done: close,
  });
  // An empty id means no deputy and hides the two day fields. Texts left in them do no harm,
  // because scheduleBody ignores `from` and `through` when there is no delegate.
  const chosen = useRule(form, ({ delegate }) => delegate);
  // True whenever scheduleBody gives undefined, for instance for the deadline 2026-02-30 or a
  // deputy whose last day comes before the first.
  const isWrong = useRule(form, (typed) => !scheduleBody(item, typed));
  // The user can't pick himself, so he is left out of the options. The picker's title still
  // searches the full `delegates`, and a decision already handed to him shows his name.
  const others = delegates.filter(({ id }) => id !== userId);
  return (
    <Form
      of={form}
      body={(typed) => edits.changed(scheduleBody(item, typed))}
      change={save}
      save="Сохранить срок"
      cancel={close}
    >
      <IsoDayField of={form} name="deadline" label="Согласовать до" placeholder="ГГГГ-ММ-ДД" />
      <Picker
        of={pickers}
        name="delegate"
        title={delegates.find(({ id }) => id === chosen)?.name ?? "Выбрать замещающего"}
        options={[
          { value: "", label: "Без замещения" },
          ...others.map(({ id, name }) => ({ value: id, label: name })),
        ]}
        choose={(delegate) => form.fill({ delegate })}
      />
      {!!chosen && (
        <>
          <IsoDayField of={form} name="from" label="Начало замещения" placeholder="ГГГГ-ММ-ДД" />
          <IsoDayField of={form} name="through" label="Последний день замещения" placeholder="ГГГГ-ММ-ДД" />
        </>
      )}
      <Lines
        of={[isWrong && { text: "Проверьте даты согласования и замещения", kind: "caption", tone: "warn" }]}
      />
    </Form>
  );
}
