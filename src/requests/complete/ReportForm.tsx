/*
 * Assembles the whole completion report on one screen: photos, control steps, typed fields,
 * failure details, spent parts and signature. A single form store is created from the opening
 * draft and passed to every section, and the sections write into it directly. The draft hook
 * watches over that store, and its finish callback is given to the sending hook as what to do when
 * done. Request data, queued photos and open remarks are gathered into one object that both the
 * problem list and the send bar judge by, so the two work from the same facts.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { Keyboard, StyleSheet, Text, View } from "react-native";
import { ask } from "@/device/dialogs";
import { SignaturePad } from "@/media/SignaturePad";
import type { SessionUser } from "@/model/account/sessionUser";
import { controlKey, requestControlSteps } from "@/model/requests/controlSteps";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { ARRIVAL_SIDES, missingArrivalSides, PART_PHOTO_KINDS } from "@/model/requests/requestPhotos";
import { formatDateTime } from "@/model/time/dates";
import { copyCatalogs } from "@/stock/offlineCatalogs";
import { FormField } from "@/ui/FormField";
import { formStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { AcceptanceReviewHistory } from "../acceptance/AcceptanceReviewHistory";
import { useAcceptanceReviews } from "../acceptance/queries";
import { openRemarks } from "../acceptance/reviewRules";
import { additionsToReport } from "../additions/agreedAdditions";
import { PhotoGrid } from "../photos/PhotoGrid";
import { RequiredPhotos } from "../photos/RequiredPhotos";
import { useQueuedPhotos } from "../uploadProvider";
import { ControlStepBlock } from "./ControlStepBlock";
import { ClaimFields, FailureFields } from "./FailureFields";
import { isPartTouched } from "./partRows";
import { engineHoursProblem, hoursProblem } from "./reportChecks";
import { type ReportStore, reportTexts } from "./reportFields";
import { photoKinds } from "./reportReadiness";
import { Problems, SendBar } from "./SendBar";
import { SpentParts } from "./SpentParts";
import { StandardWorks } from "./StandardWorks";
import { asksFailure } from "./typedReport";
import { type Opening, useReportDraft } from "./useReportDraft";
import { useSendReport } from "./useSendReport";

interface Props {
  request: RequestDetail;
  user: SessionUser;
  /**
   * Its typed part seeds the form, and its savedAt, when there is one, brings up the draft notice.
   */
  opening: Opening;
}

/** The engineer's report, from the photos to the customer's signature. */
export function ReportForm({ request, user, opening }: Props) {
  const { text } = useTheme();
  const queries = useQueryClient();
  // The initializer runs only on the first render, so a later change of opening.typed does not
  // replace what has been typed since. To start from another opening the component has to be
  // mounted anew.
  const [form] = useState(() => formStore(opening.typed));
  // True while the signature pad is in use. The screen stops scrolling for that time, otherwise a
  // vertical stroke could move the page instead of drawing.
  const [signing, setSigning] = useState(false);
  const queued = useQueuedPhotos(request.id);
  const draft = useReportDraft(form, request, user.id, opening);
  // Has to follow the draft hook, because it takes draft.finish.
  const send = useSendReport({ form, request, user, done: draft.finish });

  // The arrow has no braces, so what copyCatalogs returns becomes the cleanup that React runs on
  // unmount or when the user changes. Adding braces without a return would lose it.
  useEffect(() => copyCatalogs(queries, user.id), [queries, user.id]);

  const { id, number, title, type, photos, equipment, arrivedAt } = request;
  // A return reason marks a report sent back for rework. It switches on the review history and the
  // remarks, which stay null for a request that was not returned.
  const isReturned = request.returnReason !== null;
  const { data: reviews } = useAcceptanceReviews(id, isReturned);
  // Rebuilt on every render, so newly queued photos and freshly loaded reviews reach the checks
  // without passing through the form store.
  const surroundings = { request, queued, openRemarks: isReturned ? openRemarks(reviews) : null };
  // Used twice: by the photo grid and by each control step. Photos of other kinds, such as the
  // arrival sides, are handed on from the full list instead.
  const workPhotos = photos.filter(({ kind }) => kind === "WORK");
  // The two hour fields treat empty text differently. Worked hours are checked only once something
  // other than blanks is typed, so an untouched field shows no error, while the engine hours check
  // is given the text as it is, along with the machine's previous reading.
  const texts = reportTexts(form);
  return (
    <View style={[styles.screen, send.busy && styles.sending]}>
      <Screen scrollEnabled={!signing}>
        <Group>
          <Text style={text.mono}>{number}</Text>
          <Text role="heading" style={text.heading}>
            {title}
          </Text>
        </Group>
        <AcceptanceReviewHistory
          resubmitting
          id={id}
          enabled={isReturned}
          version={request.updatedAt}
          canReturn={false}
        />
        {opening.savedAt && <DraftNotice savedAt={opening.savedAt} discard={draft.discardDraft} />}

        {missingArrivalSides(photoKinds(surroundings)).length > 0 && (
          <Section title="До начала работ — машина с четырёх сторон">
            <RequiredPhotos
              editable
              requestId={id}
              kinds={ARRIVAL_SIDES}
              photos={photos}
              arrivedAt={arrivedAt}
            />
          </Section>
        )}
        <Section title="Фотографии работ">
          <PhotoGrid editable requestId={id} photos={workPhotos} />
        </Section>
        {requestControlSteps(request.workTypes).map((step) => (
          <ControlStepBlock key={controlKey(step)} form={form} step={step} photos={workPhotos} />
        ))}
        {type === "WARRANTY" && <ReplacedUnitPhotos form={form} request={request} />}

        <Lines of={additionsToReport(request)} />
        <FormField
          of={texts}
          name="report"
          label="Что сделано"
          placeholder="Заменён гидроцилиндр стрелы, проверена герметичность под давлением"
          hint="Можно надиктовать — значок микрофона на клавиатуре."
          multiline
          style={styles.report}
        />
        <StandardWorks form={form} machine={`${equipment.manufacturer} ${equipment.model}`} />
        <View style={styles.pair}>
          <View style={styles.half}>
            <FormField
              of={texts}
              name="hours"
              label="Затрачено часов"
              placeholder="например, 4,5"
              keyboardType="decimal-pad"
              error={({ hours }) => (hours.trim() ? hoursProblem(hours) : undefined)}
            />
          </View>
          <View style={styles.half}>
            <FormField
              of={texts}
              name="equipmentHours"
              label="Моточасы техники"
              placeholder={`было ${equipment.engineHours}`}
              keyboardType="number-pad"
              error={({ equipmentHours }) => engineHoursProblem(equipmentHours, equipment.engineHours)}
            />
          </View>
        </View>
        {type === "WARRANTY" && <ClaimFields form={form} />}
        {asksFailure(type) && <FailureFields form={form} equipmentId={equipment.id} />}
        <SpentParts form={form} hasPlanned={request.parts.length > 0} />

        <Section title="Подпись представителя заказчика">
          <Text style={text.caption}>
            Если заказчик на месте — пусть примет работу здесь, подпись попадёт в акт. Нет его — оставьте
            пустым.
          </Text>
          <FormField
            of={texts}
            name="signerName"
            label="ФИО, должность"
            placeholder="Петров В. А., мастер участка"
          />
          <SignaturePad onChange={(signature) => form.fill({ signature })} onActive={setSigning} />
        </Section>
        <Problems form={form} surroundings={surroundings} />
      </Screen>
      <SendBar
        form={form}
        surroundings={surroundings}
        isOwner={user.role === "OWNER"}
        busy={send.busy}
        send={() => {
          // Closes the keyboard first, since the screen stops taking touches while the report is
          // being sent.
          Keyboard.dismiss();
          send.run();
        }}
      />
    </View>
  );
}

/**
 * Tells that the form was filled from a saved draft and lets the engineer throw it away after a
 * confirmation.
 */
function DraftNotice({ savedAt, discard }: { savedAt: string; discard(): Promise<void> }) {
  // Needed because savedAt comes from the opening and does not change when the draft is discarded;
  // without this flag the notice would stay on screen.
  const [isShown, setIsShown] = useState(true);
  const clear = async () => {
    const isSure = await ask({
      title: "Очистить черновик?",
      text: "Отчёт, часы и запчасти, введённые раньше, удалятся с телефона",
      yes: "Очистить",
      destructive: true,
    });
    // A refusal leaves both the draft and the notice as they were.
    if (!isSure) return;
    // Hidden before the discard is awaited, so the notice goes at once and can't be pressed a
    // second time meanwhile.
    setIsShown(false);
    await discard();
  };
  if (!isShown) return null;
  return (
    <Lines
      of={[
        {
          text: `Черновик от ${formatDateTime(savedAt)} — проверьте и отправьте.`,
          kind: "secondary",
          tone: "warn",
        },
        { text: "Очистить черновик", press: clear },
      ]}
    />
  );
}

/** A unit replaced under warranty is shown to its maker: the old one and the new one. */
function ReplacedUnitPhotos({ form, request }: { form: ReportStore; request: RequestDetail }) {
  // Uses the same test as buildCompletePayload, so a blank row that would not be sent doesn't ask
  // for photos either. The rule gives a boolean, which stays the same while further parts are
  // typed.
  const hasParts = useRule(form, ({ parts }) => parts.some(isPartTouched));
  if (!hasParts) return null;
  return (
    <Section title="Узел: неисправный и новый">
      <RequiredPhotos editable requestId={request.id} kinds={PART_PHOTO_KINDS} photos={request.photos} />
    </Section>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  // What were typed now would not be in the report, and would go with its draft.
  sending: { pointerEvents: "none" },
  report: { minHeight: TAP_SIZE * 2.5 },
  pair: { flexDirection: "row", gap: spacing.md },
  half: { flex: 1 },
});
