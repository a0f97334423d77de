/*
 * Draws one request of the register with its documents, each of which can be opened, compared with
 * the act handed over before, or returned with a remark. What is open is kept by the parent and
 * passed down through the shared props, so a row only asks whether its own name is the open one.
 * Returning goes through a small form that sends a single document and closes itself when the
 * change is done. Choosing a request for the package is left to the parent's toggle.
 */
import { openFile } from "@/media/documents";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { ChangeButton } from "@/ui/ChangeButton";
import { Entries } from "@/ui/Entries";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useForm } from "@/ui/useForm";
import type { useOneOpen } from "@/ui/useOneOpen";
import { useReview } from "./registerChanges";
import type { DealDocument, DealRegisterItem, RegisterPlace } from "./registerRecords";
import { comparisonLines, documentLines, isChangedAct } from "./registerRules";

/**
 * Passed unchanged from the request to each of its documents; the rest properties below rely on
 * these names being the same in both sets of props.
 */
interface Shared {
  place: RegisterPlace;
  /** The user decides for the company's accounting. */
  reviews: boolean;
  /** The one document whose return is being written. */
  returning: ReturnType<typeof useOneOpen>;
  /** The one request whose acts are compared. */
  comparison: ReturnType<typeof useOneOpen>;
}

interface Props extends Shared {
  item: DealRegisterItem;
  isChosen: boolean;
  toggle(): void;
}

/** A request of the month with its documents. */
export function RegisterRequest({ item, isChosen, toggle, ...shared }: Props) {
  const { id, number, title, date, branch, documents, removedHandoffs = [], waiting } = item;
  const day = { text: dots(formatDate(date), branch), kind: "caption" } as const;
  // Documents removed after their handoff come first, as warnings, then what is still awaited.
  // They are told from the lists in the record, since a removed document has no entry of its own
  // to carry the message.
  const news = [
    ...removedHandoffs.map(
      ({ label }) => ({ text: dots(label, "отменён или недоступен после передачи"), tone: "warn" }) as const,
    ),
    ...waiting.map((text) => ({ text, kind: "caption" }) as const),
  ];
  // Without documents there is nothing to put in a package, so the button is absent and the news
  // stands right under the date. With documents the news follows them.
  const hasDocuments = documents.length > 0;
  return (
    <Section isRecord title={dots(number, title)}>
      <Lines of={hasDocuments ? [day] : [day, ...news]} />
      {hasDocuments && (
        <PrimaryButton
          secondary
          title={isChosen ? "Убрать из пакета" : "Добавить в пакет"}
          spoken={`${isChosen ? "Убрать из пакета" : "Добавить в пакет"}: ${number}`}
          onPress={toggle}
        />
      )}
      <Entries of={documents} by={(document) => document.key}>
        {(document) => <RegisterDocument requestId={id} document={document} {...shared} />}
      </Entries>
      {hasDocuments && <Lines of={news} />}
    </Section>
  );
}

interface DocumentProps extends Shared {
  requestId: string;
  document: DealDocument;
}

function RegisterDocument({ requestId, document, ...shared }: DocumentProps) {
  const { label, href, fileName, mime, actComparison, version, handoff, handedAt, key } = document;
  const { reviews, returning, comparison, place } = shared;
  // A document's key is unique only within its request, so the request's id is part of the name;
  // with the key alone, forms for "act" in two requests would open together. The comparison below
  // goes by the request's id alone.
  const name = `${requestId} ${key}`;
  const isOpen = comparison.isOpen(requestId);
  // Only a document that is handed over, with both a version and a time of handoff, can be
  // returned. The checks also narrow the nullable fields to the plain strings ReturnForm asks for,
  // so the review names the very version that accounting was given.
  const returned = reviews &&
    handoff === "HANDED" &&
    version &&
    handedAt && { requestId, key, version, handedAt };
  return (
    <>
      <ChangeButton
        secondary
        title={label}
        send={() => openFile(`/api/v1${href}`, { name: fileName, mime })}
        taken="onPhone"
      />
      <Lines of={documentLines(document)} />
      {isChangedAct(document) && actComparison && (
        <>
          <PrimaryButton
            secondary
            title={isOpen ? "Скрыть сравнение" : "Сравнить с переданным актом"}
            onPress={() => comparison.toggle(requestId)}
          />
          {isOpen && <Comparison of={actComparison} />}
        </>
      )}
      {returned &&
        (returning.isOpen(name) ? (
          <ReturnForm document={returned} place={place} close={returning.close} />
        ) : (
          <PrimaryButton secondary title="Вернуть с замечанием" onPress={() => returning.toggle(name)} />
        ))}
    </>
  );
}

function Comparison({ of: acts }: { of: NonNullable<DealDocument["actComparison"]> }) {
  // Totals and changed lines come first, then a button for each version, the earlier one before
  // the current one. Both are opened as PDF.
  return (
    <>
      <Lines of={comparisonLines(acts)} />
      {[acts.previous, acts.current].map(({ href, label }) => (
        <ChangeButton
          key={href}
          secondary
          title={label}
          send={() => openFile(`/api/v1${href}`, { name: `${label}.pdf`, mime: "application/pdf" })}
          taken="onPhone"
        />
      ))}
    </>
  );
}

interface ReturnProps {
  document: { requestId: string; key: string; version: string; handedAt: string };
  place: RegisterPlace;
  close(): void;
}

function ReturnForm({ document, place, close }: ReturnProps) {
  const form = useForm({ note: "" });
  // A review of its own, apart from the package's, so progress and errors belong to this form.
  // Passing close as done shuts the form after success.
  const review = useReview(place, close);
  // A note of spaces alone gives no body: "  " trims to an empty string and yields null. A real
  // note is sent as typed, untrimmed.
  return (
    <Form
      of={form}
      body={({ note }) =>
        note.trim() ? { decision: "RETURNED" as const, documents: [document], note } : null
      }
      change={review}
      save="Вернуть документ"
      cancel={close}
    >
      <FormField of={form} name="note" label="Причина возврата" multiline maxLength={1000} />
    </Form>
  );
}
