/*
 * Lists the returns of a request's act with their remarks, and offers a reply or a decision where
 * a remark's own flags allow it. One useDecisions call at the top holds the marks, the notes and
 * the change, and is handed down to every review, so a decision in progress is known to all of
 * them. Marking a line opens its note field, and ReturnMarked then sends the marked lines of its
 * review in one call. Confirming a correction sends a single line through the same change. Replies
 * take their own way through ReplyForm.
 */
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { evenLines } from "@/device/evenLines";
import { AuthImage } from "@/media/AuthImage";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SwitchRow } from "@/ui/SwitchRow";
import { radius, spacing, useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { acceptanceReviews, useAcceptanceReviews } from "./queries";
import { ReplyForm } from "./ReplyForm";
import {
  answerLines,
  changeLine,
  hasFreshAnswer,
  type LineDecision,
  modeTexts,
  type ReviewMode,
  remarkLines,
  shownReviews,
  showsDecisions,
} from "./reviewRules";
import {
  ACCEPTANCE_REVIEW_LIMIT,
  type AcceptanceLine,
  type AcceptanceRemark,
  type AcceptanceReviewList,
  isControlLine,
  MIN_NOTE,
} from "./reviews";

/**
 * The mode fields inherited here are collected by the rest parameter and choose both the texts and
 * the reviews that are shown.
 */
interface Props extends ReviewMode {
  /** The request's. */
  id: string;
  /**
   * Also passed to the query hook; when false the component renders nothing.
   */
  enabled: boolean;
  /** The request's, as the user has it before him. */
  version: string;
  /** The request may be returned, so single lines may be too. */
  canReturn: boolean;
}

/** The remarks to a request's act, with what each side may do about them. */
export function AcceptanceReviewHistory({ id, enabled, version, canReturn, ...mode }: Props) {
  const { text } = useTheme();
  const list = useAcceptanceReviews(id, enabled);
  const decisions = useDecisions(id, version);
  // Stands after the hooks, since React needs the same hooks to run on each render, whatever this
  // flag says.
  if (!enabled) return null;
  const { title, wait, done } = modeTexts(mode);
  return (
    <Loaded of={list} title={title} wait={wait} retry="Повторить загрузку">
      {({ reviews, lines }) => {
        const shown = shownReviews({ reviews, lines }, mode);
        // A mode that has a done text leaves the control steps out, so there the reviews alone
        // decide whether that text appears.
        const steps = done ? [] : lines.filter(isControlLine);
        // With nothing to list, the done text stands in if the mode has one. With no reviews shown
        // and two control steps the sum is 2, and the list is rendered.
        if (shown.length + steps.length === 0) return done && <Text style={text.secondary}>{done}</Text>;
        return (
          <>
            {steps.length > 0 && <ControlSteps steps={steps} />}
            {shown.map(({ review, remarks, changes }) => (
              <View key={review.id} style={styles.review}>
                <Text style={text.caption}>{`Возврат ${formatDateTime(review.createdAt)}`}</Text>
                <Entries of={remarks} by={(remark) => remark.key}>
                  {(remark) => (
                    <>
                      <Remark id={id} remark={remark} signing={mode.signing} />
                      {remark.canReply && (
                        <ReplyForm
                          // A new answer is where the next one starts.
                          key={remark.response?.at}
                          requestId={id}
                          reviewId={review.id}
                          remark={remark}
                        />
                      )}
                      {remark.canDecide && (
                        <Decision
                          remark={remark}
                          reviewId={review.id}
                          canReturn={canReturn}
                          decisions={decisions}
                        />
                      )}
                    </>
                  )}
                </Entries>
                <ReturnMarked reviewId={review.id} remarks={remarks} decisions={decisions} />
                <Lines of={changes.map(changeLine)} />
              </View>
            ))}
          </>
        );
      }}
    </Loaded>
  );
}

/**
 * Taken from the hook's result, so the components below follow whatever it returns.
 */
type Decisions = ReturnType<typeof useDecisions>;

/** The lines marked to be returned, with their notes, and the call that decides. */
function useDecisions(id: string, version: string) {
  // Notes are kept by line key and start empty; a key gets its entry when its line is marked or
  // unmarked.
  const notes = useForm<string>({});
  const [marked, setMarked] = useState<readonly string[]>([]);
  const decide = useChange({
    send: ({ reviewId, decisions }: { reviewId: string; decisions: LineDecision[] }) =>
      api<AcceptanceReviewList>(at("requests", id, "acceptance-reviews", reviewId, "decision"), {
        method: "PATCH",
        body: { decisions },
        ifMatch: version,
      }),
    // The list counts as proof only if showsDecisions finds the sent decisions in it, given the
    // list from before as well. Returning undefined means that this reading does not show them.
    taken: (sent) => ({
      ...taken(acceptanceReviews(id), (now, before) => (showsDecisions(now, before, sent) ? now : undefined)),
      // What is decided may leave the list.
      removes: true,
    }),
    // After a refusal too: the next press needs the request's present version.
    refresh: [["requests"]],
    refused: ["Решение не сохранено", "Проверьте связь"],
    done: () => setMarked([]),
  });
  // The note is emptied on either change, so a line that is marked again starts blank. With a and
  // b marked, switching a off leaves b, and switching c on gives a, b, c.
  const mark = (key: string, on: boolean) => {
    notes.fill({ [key]: "" });
    setMarked(on ? [...marked, key] : marked.filter((other) => other !== key));
  };
  return { notes, marked, mark, decide };
}

function Remark({ id, remark, signing }: { id: string; remark: AcceptanceRemark; signing?: boolean }) {
  // Review photos are known by id, so their path is built here with the API prefix. Control steps
  // bring a ready address and skip this.
  const photoPath = (photoId: string) =>
    `/api/v1${at("requests", id, "acceptance-reviews", "photos", photoId)}`;
  const { photoId, response } = remark;
  return (
    <>
      <Lines of={remarkLines(remark, signing)} />
      {photoId && <Photo path={photoPath(photoId)} label="Фото к замечанию" />}
      <Lines of={answerLines(remark)} />
      {response?.photoId && <Photo path={photoPath(response.photoId)} label="Фото исправления" />}
    </>
  );
}

const Photo = ({ path, label }: { path: string; label: string }) => (
  <AuthImage url={path} thumb={false} style={styles.photo} accessibilityLabel={label} />
);

interface DecisionProps {
  remark: AcceptanceRemark;
  reviewId: string;
  canReturn: boolean;
  decisions: Decisions;
}

/**
 * A line is either confirmed or returned: marking it disables the confirm button, and unmarking
 * brings it back. Confirming is offered only for a fresh answer, while returning needs only
 * canReturn, so a line without an answer can be marked too.
 */
function Decision({ remark, reviewId, canReturn, decisions }: DecisionProps) {
  const { notes, marked, mark, decide } = decisions;
  const { key } = remark;
  const isMarked = marked.includes(key);
  return (
    <>
      {hasFreshAnswer(remark) && (
        <PrimaryButton
          secondary
          title="Подтвердить исправление"
          disabled={decide.busy || isMarked}
          onPress={() => decide.run({ reviewId, decisions: [{ key, status: "CONFIRMED" }] })}
        />
      )}
      {canReturn && (
        <SwitchRow label="Вернуть эту строку" value={isMarked} onChange={(on) => mark(key, on)} />
      )}
      {isMarked && (
        <FormField
          of={notes}
          name={key}
          label="Повторное замечание"
          multiline
          maxLength={ACCEPTANCE_REVIEW_LIMIT.NOTE}
        />
      )}
    </>
  );
}

interface ReturnMarkedProps {
  reviewId: string;
  remarks: readonly AcceptanceRemark[];
  decisions: Decisions;
}

function ReturnMarked({ reviewId, remarks, decisions: { notes, marked, decide } }: ReturnMarkedProps) {
  // Marks of all reviews lie in one array, so each review picks out its own. With a and x marked
  // and a review holding a and b, only a is sent. A remark that has lost canDecide since it was
  // marked drops out here as well.
  const keys = remarks
    .filter(({ key, canDecide }) => canDecide && marked.includes(key))
    .map(({ key }) => key);
  // Holds the first complaint only, or undefined once each marked note is long enough. If the note
  // for a passes and the one for b is too short, the text for b is shown and the button stays
  // disabled.
  const lack = useRule(notes, (typed) =>
    keys.map((key) => tooShort(typed[key], MIN_NOTE, "повторное замечание")).find(Boolean),
  );
  if (keys.length === 0) return null;
  // The notes are read at the press, so what is sent is the text of that moment. All marked lines
  // of the review go in one call, each as REOPENED with its own note.
  const send = () => {
    const typed = notes.get();
    decide.run({
      reviewId,
      decisions: keys.map((key) => ({ key, note: typed[key] ?? "", status: "REOPENED" })),
    });
  };
  return (
    <>
      <Lines of={[!!lack && { text: `Не хватает: ${lack}`, kind: "secondary", tone: "warn" }]} />
      <PrimaryButton title="Вернуть отмеченные строки" busy={decide.busy} disabled={!!lack} onPress={send} />
    </>
  );
}

/** What was measured and photographed along the repair. */
function ControlSteps({ steps }: { steps: readonly AcceptanceLine[] }) {
  // Only steps that pass isControlLine get here. A value outside its tolerance is shown in the
  // warning tone, and a step without a photo address shows its text alone.
  const { text } = useTheme();
  return (
    <>
      <Text role="heading" {...evenLines(text.heading)}>
        Контрольные шаги ремонта
      </Text>
      <Entries of={steps} by={({ key }) => key}>
        {({ label, value, outsideTolerance, evidencePhotoUrl }) => (
          <>
            <Lines of={[{ text: dots(label, value), tone: outsideTolerance ? "warn" : undefined }]} />
            {evidencePhotoUrl && <Photo path={evidencePhotoUrl} label={`Фото · ${label}`} />}
          </>
        )}
      </Entries>
    </>
  );
}

const styles = StyleSheet.create({
  review: { gap: spacing.lg },
  photo: { width: "100%", height: 220, borderRadius: radius.md },
});
