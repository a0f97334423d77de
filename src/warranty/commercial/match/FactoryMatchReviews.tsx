/*
 * Shows the factory the machines it is asked to recognise and lets it answer in place. One query
 * feeds the list, and a card shows its question, the photo of the plate if there is one, and then
 * either the answer or a form for it. The form looks its question up again in that same query, so
 * that an answer goes out with the version it was written for.
 */
import { useQuery } from "@tanstack/react-query";
import { StyleSheet } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import { dots } from "@/model/text/texts";
import type { FactoryMatchReviewItem } from "@/model/warranty/commercialRecords";
import { Entries } from "@/ui/Entries";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useRule } from "@/ui/useRule";
import { factoryMatchReviews } from "../queries";

/**
 * Passed on to the cards, where it decides whether an open question gets a form. It also keeps the
 * section from awaiting an answer that this user can't give.
 */
interface Props {
  /** The user may answer. */
  writable: boolean;
}

const TITLE = "Запросы на проверку техники";

/** The machines that services ask the factory to recognise. */
export function FactoryMatchReviews({ writable }: Props) {
  const reviews = useQuery(factoryMatchReviews());
  // The title is given here only until there is data. After that the section below carries it, and
  // it would otherwise appear twice.
  return (
    <Loaded
      of={reviews}
      title={reviews.data ? undefined : TITLE}
      failed={({ message }) => message}
      retry="Повторить"
      empty={null}
    >
      {(all) => (
        <Section title={TITLE} awaits={writable && all.some(({ answer }) => !answer)}>
          <Entries of={all} by={(item) => item.requestId}>
            {(item) => <FactoryMatchCard item={item} writable={writable} />}
          </Entries>
        </Section>
      )}
    </Loaded>
  );
}

/**
 * The form is there only while the answer is empty, so it goes away as soon as the list brings
 * one, also when a colleague gave it.
 */
function FactoryMatchCard({ item, writable }: Props & { item: FactoryMatchReviewItem }) {
  const { requestId, version, number, manufacturer, serialNumber, note, hasPhoto, answer } = item;
  return (
    <>
      <Lines
        of={[
          {
            text: dots(number, manufacturer, serialNumber ?? "заводской номер уточняется"),
            kind: "secondary",
          },
          note,
        ]}
      />
      {hasPhoto && <Plate requestId={requestId} version={version} />}
      <Lines of={[answer && `Ответ · ${answer}`]} />
      {!answer && writable && <AnswerForm id={requestId} />}
    </>
  );
}

/** The number on it can be read only on the whole screen. */
function Plate({ requestId, version }: Pick<FactoryMatchReviewItem, "requestId" | "version">) {
  const path = at("commercial-warranty", "factory-reviews", requestId, "photo");
  // The version in the address has a new question load its own photo.
  const url = `/api/v1${path}?version=${encodeURIComponent(version)}`;
  // The viewer gets this one photo, which is why it is opened at index 0. The address doubles as
  // the id, so a new version is a new photo to the viewer too.
  const { open, viewer } = usePhotoViewer([{ id: url, url }]);
  return (
    <>
      <OpenablePhoto label="Фото заводской таблички" onOpen={() => open(0)}>
        <AuthImage url={url} thumb={false} fit="contain" style={styles.plate} />
      </OpenablePhoto>
      {viewer}
    </>
  );
}

function AnswerForm({ id }: { id: string }) {
  const form = useForm({ note: "" });
  const reviews = factoryMatchReviews();
  // The field starts empty, so a single space already counts as typed.
  const isTyped = useRule(form, ({ note }) => note !== "");
  const withVersion = useFormVersion(
    reviews,
    (all) => {
      // Undefined once the question is no longer in the list.
      const version = all.find(({ requestId }) => requestId === id)?.version;
      // An answer to one question must not go out as that to another, were it only about a new photo.
      return { version, sent: version };
    },
    isTyped,
  );
  // The version is added only at sending, and the note goes out as typed. A reply that got lost is
  // made up for by looking at the list.
  const answer = useChange({
    send: (note: string) =>
      withVersion((version) =>
        api(at("commercial-warranty", "attention", id), {
          method: "POST",
          body: { action: "ANSWER_FACTORY", version, note },
        }),
      ),
    // Both the request and the text have to agree, so a colleague's different answer doesn't pass
    // for this one. The typed note is trimmed first: " Да, наша " is looked for as "Да, наша".
    taken: (note) =>
      becomes(reviews, (all) =>
        all.some((review) => review.requestId === id && review.answer === note.trim()),
      ),
    refused: "here",
  });
  // A short note gives null for the body, so there is nothing to send, and the hint names the
  // answer as what is lacking.
  return (
    <Form
      of={form}
      body={({ note }) => (tooShort(note) ? null : note)}
      lacks={({ note }) => [tooShort(note, 3, "ответ")]}
      change={answer}
      save="Ответить сервису"
    >
      <FormField of={form} name="note" label="Ответ на проверку техники" multiline maxLength={1500} />
    </Form>
  );
}

const styles = StyleSheet.create({ plate: { width: "100%", height: 150 } });
