/*
 * Loads one shift by the id in the route and lays it out from heading to meter photos. ShiftScreen
 * deals with waiting, failure and refreshing, so Report can count on a loaded shift. The wording
 * comes from the line builders, and the photos open in one common viewer.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { at } from "@/core/at";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { SignatureDrawing } from "@/media/SignatureDrawing";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import type { ShiftReport } from "@/model/operator/shiftReports";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { downtimeLines, headLines, signatureLine, workLines } from "./reportLines";
import { shiftDetail } from "./shiftQueries";

/** One shift in full, as its operator reported it. */
export function ShiftScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const shift = useQuery(shiftDetail(id));
  return (
    <Screen refresh={[shift]}>
      <Loaded of={shift} wait={<Spinner />} failed="Не удалось загрузить — проверьте связь и потяните вниз">
        {(report) => <Report shift={report} />}
      </Loaded>
    </Screen>
  );
}

/**
 * The downtimes and the photos drop out when there are none. The signature section stays, because
 * signatureLine also has words for an unsigned and a running shift.
 */
function Report({ shift }: { shift: ShiftReport }) {
  const { photos, downtimes, signed, signaturePath } = shift;
  return (
    <>
      <Lines of={headLines(shift)} />
      <Section title="Работа">
        <Lines of={workLines(shift)} />
      </Section>
      {downtimes.length > 0 && (
        <Section title="Простои">
          <Lines of={downtimeLines(shift)} />
        </Section>
      )}
      <Section title="Подпись прораба">
        <Lines of={[signatureLine(shift)]} />
        {signed && signaturePath && <SignatureDrawing path={signaturePath} />}
      </Section>
      {(photos.start || photos.end) && <MeterPhotos shift={shift} />}
      <Lines of={[{ text: "Поправить рапорт — в вебе, «Рапорты».", kind: "caption" }]} />
    </>
  );
}

/**
 * The moment is the key in photos, the last part of the photo's path and the id in the viewer at
 * once, so it can't be reworded for display.
 */
const MOMENTS = [
  { moment: "start", caption: "начало", spoken: "Счётчик на начало смены" },
  { moment: "end", caption: "конец", spoken: "Счётчик на конец смены" },
] as const;

/**
 * Report mounts this only when a photo exists, so the list below has one or two entries.
 */
function MeterPhotos({ shift: { id, photos } }: { shift: ShiftReport }) {
  const { text } = useTheme();
  const taken = MOMENTS.filter(({ moment }) => photos[moment]).map((photo) => ({
    ...photo,
    id: photo.moment,
    url: `/api/v1${at("shifts", id, "photos", photo.moment)}`,
  }));
  // The viewer opens by place in the filtered list, not by moment: when only the end photo exists,
  // it is place 0. The thumbnails must therefore be drawn from this same array.
  const { open, viewer } = usePhotoViewer(taken);
  return (
    <Section title="Счётчик моточасов">
      <View style={styles.photos}>
        {taken.map(({ id: moment, url, caption, spoken }, place) => (
          <Group key={moment}>
            <OpenablePhoto label={spoken} onOpen={() => open(place)}>
              <AuthImage url={url} thumb={false} style={styles.photo} accessibilityLabel={spoken} />
            </OpenablePhoto>
            <Text style={text.caption}>{caption}</Text>
          </Group>
        ))}
      </View>
      {viewer}
    </Section>
  );
}

const styles = StyleSheet.create({
  photos: { flexDirection: "row", flexWrap: "wrap", gap: spacing.md },
  photo: { width: 150, height: 150 },
});
