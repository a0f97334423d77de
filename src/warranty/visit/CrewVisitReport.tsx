/*
 * Shows an outside crew's report with its photos, and gives the service its two answers: accept or
 * return. The ticked photo ids live in the top component, because the photo grid changes them and
 * the review sends them. Other sides get the same lines and photos without the review. Both
 * answers run through one service step, so they share its busy state and its failure message.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { at } from "@/core/at";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import { WARRANTY_VISIT_LIMITS } from "@/model/warranty/visitCodes";
import { Check } from "@/ui/Check";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { useLargeText } from "@/ui/useLargeText";
import { useRule } from "@/ui/useRule";
import type { WarrantyVisit } from "../warrantyVisit";
import { useServiceStep } from "./useServiceStep";
import { reportReturn } from "./visitForms";
import { reportLines } from "./visitRules";
import type { ServiceSide, VisitSide } from "./visitSides";

interface Props {
  visit: WarrantyVisit;
  side: VisitSide;
}

/** What the outside crew reports. The service passes it on, with the photos that it ticks, or returns it. */
export function CrewVisitReport({ visit, side }: Props) {
  // Nothing is ticked at first, so accepting straight away sends an empty photoIds list.
  const [ticked, setTicked] = useState<readonly string[]>([]);
  const { report, returnNote, canReviewReport } = visit;
  // A return note without a report still has lines to show; the photos and the review then stay
  // out.
  if (!report && !returnNote) return null;
  // Works from the latest list, so quick presses don't lose each other. With a and b ticked,
  // pressing a leaves b, and pressing c gives a, b, c.
  const toggle = (id: string) =>
    setTicked((now) => (now.includes(id) ? now.filter((other) => other !== id) : [...now, id]));
  return (
    <>
      <Lines of={reportLines(visit)} />
      {report && (
        <ReportPhotos
          requestId={visit.requestId}
          ids={report.photoIds}
          ticked={ticked}
          toggle={canReviewReport ? toggle : undefined}
        />
      )}
      {report && side.view === "service" && (
        <Review visit={visit} side={side} reportVersion={report.version} photoIds={ticked} />
      )}
    </>
  );
}

interface PhotosProps {
  requestId: string;
  ids: readonly string[];
  ticked: readonly string[];
  /**
   * Left out when the report can't be reviewed; the photos then open but have no tick.
   */
  toggle?: ((id: string) => void) | undefined;
}

function ReportPhotos({ requestId, ids, ticked, toggle }: PhotosProps) {
  // Keeps the order of the ids, because the viewer opens a photo by its index in this same list.
  const photos = ids.map((id) => ({
    id,
    url: `/api/v1${at("warranty-visits", requestId, "report", id)}`,
  }));
  const { open, viewer } = usePhotoViewer(photos);
  const isLarge = useLargeText();
  // Stays below the hooks, which have to run on every render, even without photos.
  if (photos.length === 0) return null;
  return (
    <View style={[styles.photos, !isLarge && styles.inTwos]}>
      {photos.map(({ id, url }, index) => {
        return (
          <View key={id} style={!isLarge && styles.half}>
            <OpenablePhoto
              label={`Фото отчёта, ${index + 1} из ${photos.length} — открыть`}
              onOpen={() => open(index)}
            >
              <AuthImage url={url} thumb={false} style={styles.picture} />
            </OpenablePhoto>
            {toggle && (
              <Check label="Передать снимок" checked={ticked.includes(id)} onPress={() => toggle(id)} />
            )}
          </View>
        );
      })}
      {viewer}
    </View>
  );
}

interface ReviewProps {
  visit: WarrantyVisit;
  side: ServiceSide;
  /**
   * The version of the report, not of the visit: it goes with the acceptance and into the return,
   * to say which report is answered.
   */
  reportVersion: string;
  photoIds: readonly string[];
}

function Review({ visit, side, reportVersion, photoIds }: ReviewProps) {
  const form = useForm({ note: "" });
  const review = useServiceStep(visit, side);
  // The same function that builds the step decides whether the button is on, so the two can't
  // disagree.
  const mayReturn = useRule(form, (typed) => reportReturn(typed, reportVersion) !== null);
  const giveBack = () => {
    // Reads the form at the moment of the press and builds the step anew; a null step sends
    // nothing.
    const step = reportReturn(form.get(), reportVersion);
    if (step) review.run(step);
  };
  return (
    <>
      {visit.canReviewReport && (
        <PrimaryButton
          title="Принять и передать парку и заводу"
          busy={review.busy}
          onPress={() => review.run({ action: "ACCEPT_REPORT", reportVersion, photoIds: [...photoIds] })}
        />
      )}
      {visit.canReturnReport && (
        <>
          <FormField
            of={form}
            name="note"
            label="Замечание к отчёту"
            multiline
            maxLength={WARRANTY_VISIT_LIMITS.TEXT_MAX}
          />
          <Missing
            of={form}
            names={({ note }) => [tooShort(note, WARRANTY_VISIT_LIMITS.TEXT_MIN, "замечание к отчёту")]}
          />
          <PrimaryButton
            secondary
            title="Вернуть отчёт бригаде"
            disabled={!mayReturn || review.busy}
            onPress={giveBack}
          />
        </>
      )}
      <Failure of={[review]} />
    </>
  );
}

/**
 * Two photos of 48% fit in a row and leave 4% of the width for the gap. With large text the photos
 * stand one under another.
 */
const styles = StyleSheet.create({
  photos: { gap: spacing.sm },
  inTwos: { flexDirection: "row", flexWrap: "wrap" },
  half: { width: "48%" },
  picture: { width: "100%", aspectRatio: 4 / 3, borderRadius: radius.md },
});
