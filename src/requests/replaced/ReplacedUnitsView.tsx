import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import type { ReplacedUnit } from "@/model/requests/replacedUnits";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { Lines } from "@/ui/Lines";
import { radius, spacing, useTheme } from "@/ui/theme";

/** A replaced unit with the server's path of its nameplate photo. */
export type ShownUnit = ReplacedUnit & { photoUrl: string | null };

interface Props {
  items: readonly ShownUnit[];
  /** Controls below the unit of that place. */
  actions?(index: number): ReactNode;
}

/** What was taken off a machine, and what came in its place. */
export function ReplacedUnitsView({ items, actions }: Props) {
  const { colors, text } = useTheme();
  const plates = items.flatMap(({ photoUrl }, index) =>
    photoUrl ? [{ id: String(index), url: photoUrl }] : [],
  );
  const { open, viewer } = usePhotoViewer(plates);
  if (items.length === 0) return null;
  return (
    <View style={styles.units}>
      <Text role="heading" style={text.label}>
        Заменённые узлы
      </Text>
      {items.map((unit, index) => (
        <View
          // A unit has no id of its own: its place in the request's list is what names it.
          // biome-ignore lint/suspicious/noArrayIndexKey: see above
          key={index}
          role="group"
          aria-label={`Замена узла ${unit.installed}`}
          style={[styles.unit, { borderColor: colors.iron }]}
        >
          <Lines of={unitLines(unit)} />
          {unit.photoUrl && (
            <OpenablePhoto
              label="Фото шильдика"
              onOpen={() => open(plates.findIndex(({ id }) => id === String(index)))}
            >
              <AuthImage url={unit.photoUrl} style={styles.plate} />
            </OpenablePhoto>
          )}
          {actions?.(index)}
        </View>
      ))}
      {viewer}
    </View>
  );
}

const unitLines = ({ removed, removedSerial, installed, installedSerial, ...unit }: ShownUnit) => [
  dots("Сняли", removed, removedSerial && `№ ${removedSerial}`),
  dots("Установили", installed, installedSerial && `№ ${installedSerial}`),
  unit.transferFrom &&
    dots(`Перенесён из наряда ${unit.transferFrom.number}`, formatDate(unit.transferFrom.at)),
  unit.transferTo && dots(`Установлен по наряду ${unit.transferTo.number}`, formatDate(unit.transferTo.at)),
];

const styles = StyleSheet.create({
  units: { gap: spacing.sm },
  unit: { gap: spacing.xs, padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
  plate: { width: 120, height: 86, borderRadius: radius.sm },
});
