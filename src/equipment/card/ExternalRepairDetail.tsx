/*
 * Shows the full report of one repair done by another organisation, inside a fold under that
 * repair's line. The machine id and repair number identify the report for the query, and the
 * answer is laid out as measurements, title, replaced units, text with parts, and photos. An error
 * replaces the whole report, even one that was already loaded.
 */
import { useQuery } from "@tanstack/react-query";
import { StyleSheet, Text, View } from "react-native";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import { dots } from "@/model/text/texts";
import { ReplacedUnitsView } from "@/requests/replaced/ReplacedUnitsView";
import { ErrorText } from "@/ui/ErrorText";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { radius, spacing, useTheme } from "@/ui/theme";
import { externalRepair } from "./cardQueries";
import { EquipmentMeasurements } from "./EquipmentMeasurements";
import type { ExternalRepairReport } from "./historyRecords";

interface Props {
  equipmentId: string;
  number: string;
}

/** What another organisation did to the machine, loaded when somebody asks. */
export function ExternalRepairDetail(repair: Props) {
  return (
    <Fold title="Что сделано" openTitle="Свернуть работы">
      <Detail {...repair} />
    </Fold>
  );
}

/**
 * The query sits in this child rather than in ExternalRepairDetail, so it starts when Detail
 * mounts as the content of the fold.
 */
function Detail({ equipmentId, number }: Props) {
  const { text } = useTheme();
  // After a failed refetch the query still holds its earlier data beside the error. That is why
  // the error has to be tested before the report.
  const { data: report, error } = useQuery(externalRepair(equipmentId, number));
  // What the server refuses now is not shown from memory either: it is another company's work.
  if (error) return <ErrorText text={error.message} />;
  if (!report) return <Text style={text.secondary}>Загрузка…</Text>;
  // EquipmentMeasurements takes a list of numbered entries, as it does for the machine's whole
  // history, so this single report goes in as a list of one.
  return (
    <>
      <EquipmentMeasurements entries={[{ number, measurements: report.measurements }]} />
      <Text style={text.body}>{report.title}</Text>
      {report.replacedUnits && <ReplacedUnitsView items={report.replacedUnits} />}
      <Lines
        of={[
          report.unitExpertise && dots("Заключение экспертизы", report.unitExpertise.conclusion),
          report.report,
          report.parts.length > 0 && "Запчасти",
          ...report.parts.map(({ name, article, quantity, unit }) => ({
            text: dots(article ? `${name} (${article})` : name, `${quantity} ${unit}`),
            kind: "caption" as const,
          })),
        ]}
      />
      <Photos photos={report.photos} />
    </>
  );
}

/**
 * The index in photos serves both the label and the viewer: the third photo is labelled 3 and
 * calls open(2). The viewer was given the same array, so the two must keep one order.
 */
function Photos({ photos }: Pick<ExternalRepairReport, "photos">) {
  // The hook stands before the early return because React needs the same hooks in the same order
  // on each render, with photos or without.
  const { open, viewer } = usePhotoViewer(photos);
  // An empty view would still take up a place in its holder.
  if (photos.length === 0) return null;
  return (
    <View style={styles.photos}>
      {photos.map(({ id, url }, index) => (
        <OpenablePhoto key={id} label={`Фото ремонта ${index + 1} — открыть`} onOpen={() => open(index)}>
          <AuthImage url={url} thumb={false} style={styles.photo} />
        </OpenablePhoto>
      ))}
      {viewer}
    </View>
  );
}

const styles = StyleSheet.create({
  photos: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  photo: { width: 120, height: 90, borderRadius: radius.md },
});
