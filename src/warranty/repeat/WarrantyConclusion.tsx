/*
 * Shows a warranty conclusion with its history and carries it through its exchange: the service
 * sends, the customer accepts or asks, and after a question the service may send again. The status
 * of the item and the two permission flags decide which buttons appear. One change serves all
 * three actions, PUT to the same path, and one piece of state says which form is open. Buttons
 * give way to the form while it is open, and a failure is shown here only when none is.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { type WarrantyConclusionInput, warrantyConclusionInputSchema } from "@/model/warranty/repeatBodies";
import type {
  WarrantyConclusion as Conclusion,
  WarrantyConclusionEntry,
} from "@/model/warranty/repeatRecords";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import type { CaseSource } from "./caseQueries";
import { conclusionLacks, conclusionLines, historyLines, showsConclusion } from "./conclusionRules";
import { useCaseChange } from "./useCaseChange";

interface Props<Data> {
  /** Where its steps go. */
  path: string;
  source: CaseSource<Data>;
  item: Conclusion | null;
  /**
   * Order matters: each entry is put into words together with the one before it, and the first one
   * with undefined.
   */
  history: readonly WarrantyConclusionEntry[];
  /** The user speaks for the service, which has answered the case. */
  canSend?: boolean;
  /** The user may accept a conclusion or ask about it. */
  canAnswer?: boolean;
}

/** What the service does under warranty and what not: both sides read it, one writes and one answers. */
export function WarrantyConclusion<Data>(props: Props<Data>) {
  const { path, source, item, history, canSend, canAnswer } = props;
  const [open, setOpen] = useState<"SEND" | "QUESTION" | null>(null);
  // Shared by the one-press ACCEPT and by both forms, so busy and failure belong to whichever
  // action ran last. isTyped tells the hook which case it is: with no form open, nothing typed is
  // at stake.
  const change = useCaseChange(source, {
    send: (body: WarrantyConclusionInput, { version }) =>
      api(path, { method: "PUT", body, ifMatch: version }),
    sent: ({ conclusion }) => conclusion,
    shows: showsConclusion,
    isTyped: open !== null,
    done: () => setOpen(null),
  });
  // Returns a press handler, so opens("SEND") can be given straight to a button and opens(null)
  // serves as close. Clearing comes along with every switch because the change is shared: a failed
  // ACCEPT would otherwise still be there when the question form opens.
  const opens = (form: typeof open) => () => {
    change.clear();
    setOpen(form);
  };
  const form = { change, close: opens(null) };
  return (
    <>
      {item && <Lines of={conclusionLines(item, history)} />}
      {history.length > 0 && (
        <Fold title="История заключения">
          {history.map((entry, index) => (
            <Lines
              key={`${entry.version} ${entry.status} ${entry.updatedAt}`}
              of={historyLines(entry, history[index - 1])}
            />
          ))}
        </Fold>
      )}
      {!open && canSend && (!item || item.status === "QUESTION") && (
        <PrimaryButton secondary title="Подготовить заключение" onPress={opens("SEND")} />
      )}
      {!open && canAnswer && item?.status === "SENT" && (
        <>
          <PrimaryButton
            title="Согласовать заключение"
            busy={change.busy}
            onPress={() => change.run({ action: "ACCEPT" })}
          />
          <PrimaryButton secondary title="Запросить уточнение" onPress={opens("QUESTION")} />
        </>
      )}
      {open === "SEND" && <SendForm item={item} {...form} />}
      {open === "QUESTION" && <QuestionForm {...form} />}
      {!open && <Failure of={[change]} />}
    </>
  );
}

interface FormProps {
  change: Change<WarrantyConclusionInput>;
  close(): void;
}

/**
 * Spread into the three fields of the conclusion and the one of the question, so a new limit here
 * changes all four.
 */
const long = { multiline: true, maxLength: 1500 };

/** Nothing while it can't be sent. */
const sendable = (body: WarrantyConclusionInput) =>
  warrantyConclusionInputSchema.safeParse(body).success ? body : null;

/**
 * Opens with the texts of the present item, so after a question the service amends its conclusion
 * instead of typing it again; with no item the fields are blank. conclusionLacks names what is
 * missing to the user, while sendable holds back a body that the schema refuses. What passes is
 * sent as built, not as the schema parsed it.
 */
function SendForm({ item, change, close }: FormProps & { item: Conclusion | null }) {
  const { coveredWork = "", paidWork = "", reason = "" } = item ?? {};
  const form = useForm({ coveredWork, paidWork, reason });
  return (
    <Form
      of={form}
      body={(typed) => sendable({ action: "SEND", ...typed })}
      lacks={conclusionLacks}
      change={change}
      save="Отправить заключение"
      cancel={close}
    >
      <FormField of={form} name="coveredWork" label="Работы по гарантии" {...long} />
      <FormField of={form} name="paidWork" label="Платные работы" {...long} />
      <FormField of={form} name="reason" label="Обоснование решения" {...long} />
    </Form>
  );
}

function QuestionForm({ change, close }: FormProps) {
  // Mounted only while the question form is open, so a question that was cancelled doesn't come
  // back at the next opening.
  const form = useForm({ question: "" });
  return (
    <Form
      of={form}
      body={(typed) => sendable({ action: "QUESTION", ...typed })}
      lacks={({ question }) => [tooShort(question, 3, "вопрос")]}
      change={change}
      save="Отправить вопрос"
      cancel={close}
    >
      <FormField of={form} name="question" label="Вопрос по заключению" {...long} />
    </Form>
  );
}
