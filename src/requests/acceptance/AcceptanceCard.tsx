/*
 * Shows one handed-in request as a card with the report, photos, visits and figures, and lets the
 * user accept the works or go to the return screen. The rules imported from acceptanceCardRules
 * turn the request into texts, and an empty result drops its line. Accepting runs in a fixed
 * order: the review check, then the close call with a version, then a look at whether the request
 * became CLOSED. The card keeps no copy of the request, so what it shows changes with the prop.
 */
import { useQueryClient } from "@tanstack/react-query";
import { Link, router } from "expo-router";
import { ScrollView, StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import type { RequestDetail, RequestPhoto } from "@/model/requests/requestDetail";
import { requestPath, requestScreenPath } from "@/model/requests/requestLinks";
import { isEngineerPhotoKind, PHOTO_KIND_LABELS } from "@/model/requests/requestPhotos";
import { unbroken } from "@/model/text/texts";
import { ChangeButton } from "@/ui/ChangeButton";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useFormVersion } from "@/ui/useFormVersion";
import { WAITS_FOR_ADDITION, waitsForAddition } from "../close/actFigures";
import { requestDetail } from "../queries";
import { tellRefusal } from "../steps/refusals";
import { FollowUpVisits } from "../visits/FollowUpVisits";
import { acceptedIn, acceptedOnCard, effort, handedIn, unbilled } from "./acceptanceCardRules";
import { assertReviewed, NOT_REVIEWED } from "./assertReviewed";
import { modeTexts } from "./reviewRules";

/** Works that were handed in, with all that is needed to accept them or to send them back. */
export function AcceptanceCard({ request }: { request: RequestDetail }) {
  const { colors, text } = useTheme();
  const queries = useQueryClient();
  const { id, number, title, status, engineerReport, photos } = request;
  // The viewer counts positions within this filtered list, not within request.photos. If the first
  // of three photos is of another kind, index 0 means the second photo of the request.
  const engineerPhotos = photos.filter(({ kind }) => isEngineerPhotoKind(kind));
  const works = effort(request);
  // Serves as both a flag and a button title: when there is a text, one button to the request
  // replaces accepting and returning.
  const onCard = acceptedOnCard(request);
  // Blocks accepting only; the return button stays usable while an addition is awaited.
  const awaitsAddition = waitsForAddition(request);
  // Wraps the close call and supplies its ifMatch value, so the version comes from here and not
  // from the request prop.
  const withVersion = useFormVersion(requestDetail(id), acceptedIn, false);
  return (
    <View style={[styles.card, { backgroundColor: colors.steel, borderColor: colors.iron }]}>
      <Link href={requestPath(id)} style={styles.title}>
        <Text style={text.mono}>{`${number}\n`}</Text>
        <Text style={[text.heading, { color: colors.blazeText }]}>{title}</Text>
      </Link>
      <Text style={text.secondary}>{unbroken(handedIn(request))}</Text>
      {engineerReport && <Text style={text.body}>{engineerReport}</Text>}
      <FollowUpVisits id={id} completedOnly />
      {works && <Text style={text.secondary}>{unbroken(works)}</Text>}
      <Lines of={unbilled(request)} />
      {engineerPhotos.length > 0 && <Photos photos={engineerPhotos} />}
      {!onCard && awaitsAddition && <Lines of={[{ text: WAITS_FOR_ADDITION, tone: "warn" }]} />}
      {onCard ? (
        <PrimaryButton secondary title={onCard} onPress={() => router.push(requestPath(id))} />
      ) : (
        <View style={styles.row}>
          <View style={styles.button}>
            <ChangeButton
              title="Принять"
              // The card stays until the list has been read again.
              disabled={status !== "COMPLETED_BY_ENGINEER" || awaitsAddition}
              send={async (_, { user }) => {
                // Must be awaited before the close call: a rejection here means that nothing is
                // posted. The failure arrives in refused below, where it is compared with
                // NOT_REVIEWED by identity, so a copy with the same message would get the general
                // refusal text instead.
                await assertReviewed(queries, id);
                return withVersion((ifMatch) =>
                  api<RequestDetail>(at("requests", id, "close"), { method: "POST", ifMatch, user }),
                );
              }}
              taken={() => becomes(requestDetail(id), (read) => read.status === "CLOSED")}
              refresh={[["requests"]]}
              refused={(failure, title) =>
                failure === NOT_REVIEWED
                  ? void tell(modeTexts({ signing: true }).title, failure.message)
                  : void tellRefusal(failure, "Работы не приняты", title)
              }
              done={() => void tell("Принято", `${number} принята, акт сформирован`)}
            />
          </View>
          <View style={styles.button}>
            <PrimaryButton
              secondary
              title="Вернуть"
              onPress={() => router.push(requestScreenPath(id, "return"))}
            />
          </View>
        </View>
      )}
    </View>
  );
}

function Photos({ photos }: { photos: readonly RequestPhoto[] }) {
  const { colors, text } = useTheme();
  // The viewer gets the very array that is mapped below, so a thumbnail's index is also the index
  // to open. Filtering or sorting only one of them would open the wrong photo. The spoken label
  // counts from one: index 1 of three photos reads as 2 из 3.
  const { open, viewer } = usePhotoViewer(photos);
  return (
    <>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.row}>
        {photos.map(({ id, url, kind }, index) => (
          <OpenablePhoto
            key={id}
            label={`${PHOTO_KIND_LABELS[kind]}, ${index + 1} из ${photos.length} — открыть`}
            onOpen={() => open(index)}
          >
            <AuthImage url={url} style={[styles.thumb, { backgroundColor: colors.iron }]} />
            <Text numberOfLines={1} style={[text.caption, styles.kind]}>
              {PHOTO_KIND_LABELS[kind]}
            </Text>
          </OpenablePhoto>
        ))}
      </ScrollView>
      {viewer}
    </>
  );
}

/**
 * Shared by the picture and its caption, so a long kind name is cut at the picture's edge instead
 * of widening the strip.
 */
const THUMB = 96;

const styles = StyleSheet.create({
  card: { padding: spacing.lg, gap: spacing.md, borderWidth: 1, borderRadius: radius.md },
  title: { minHeight: TAP_SIZE },
  row: { flexDirection: "row", gap: spacing.sm },
  button: { flex: 1 },
  thumb: { width: THUMB, height: THUMB, borderRadius: radius.md },
  kind: { width: THUMB },
});
