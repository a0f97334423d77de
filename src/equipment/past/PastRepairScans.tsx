/*
 * Shows the photographed papers as rows with a remove action and, while there is room, a choice of
 * paper kind above the photo buttons. The list belongs to the parent: adding and removing both
 * hand onChange a function from the current list to the next, so neither works from the list of an
 * older render. Only the kind picked for the next photo is kept here.
 */
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { LocalImage } from "@/media/LocalImage";
import { PhotoButtons } from "@/media/PhotoButtons";
import { DOCUMENT_MAX_DIMENSION } from "@/media/photoSizes";
import type { PickedPhoto } from "@/media/takePhoto";
import { ARCHIVE_FILE_LABELS, type ArchiveFileKind } from "@/model/requests/archiveKinds";
import { Group } from "@/ui/Group";
import { noteKeystroke } from "@/ui/keystrokes";
import { Lines } from "@/ui/Lines";
import { OptionRow } from "@/ui/OptionRow";
import { radius, spacing, useTheme } from "@/ui/theme";

export interface Scan {
  kind: ArchiveFileKind;
  photo: PickedPhoto;
}

interface Props {
  scans: readonly Scan[];
  /** One may be removed while the next one is made, so it is asked with the scans of that moment. */
  onChange(change: (scans: readonly Scan[]) => readonly Scan[]): void;
  /**
   * At this count the kind choice and the photo buttons disappear; removing a scan brings them
   * back.
   */
  max: number;
}

/**
 * The kinds offered for a new scan, in the order shown.
 */
const KINDS = ["ACT", "WORK_ORDER", "PHOTO_FAILED", "PHOTO_NEW"] as const;

/** The photographed papers of a repair. */
export function PastRepairScans({ scans, onChange, max }: Props) {
  const { text } = useTheme();
  // Stays as it was after a photo is added, so several pages of one kind can be taken in a row.
  const [kind, setKind] = useState<ArchiveFileKind>("ACT");
  return (
    <>
      <Text style={text.secondary}>{`Снимки · ${scans.length} из ${max}`}</Text>
      {scans.map((scan) => (
        <View key={scan.photo.uri} style={styles.scan}>
          <LocalImage
            uri={scan.photo.uri}
            style={styles.thumb}
            accessibilityLabel={ARCHIVE_FILE_LABELS[scan.kind]}
          />
          <View style={styles.about}>
            <Lines
              of={[
                ARCHIVE_FILE_LABELS[scan.kind],
                {
                  text: "Убрать",
                  tone: "crit",
                  press: () => {
                    noteKeystroke();
                    // Compared by reference, so exactly this object leaves the list and scans
                    // added since this render stay in it.
                    onChange((all) => all.filter((other) => other !== scan));
                  },
                },
              ]}
            />
          </View>
        </View>
      ))}
      {scans.length < max && (
        <>
          <Group gap="sm">
            {KINDS.map((offered) => (
              <OptionRow
                key={offered}
                title={ARCHIVE_FILE_LABELS[offered]}
                selected={offered === kind}
                onPress={() => setKind(offered)}
              />
            ))}
          </Group>
          <PhotoButtons
            maxDimension={DOCUMENT_MAX_DIMENSION}
            onPhoto={(photo) => onChange((all) => [...all, { kind, photo }])}
          />
        </>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  scan: { flexDirection: "row", alignItems: "center", gap: spacing.md },
  about: { flex: 1 },
  thumb: { width: 88, height: 66, borderRadius: radius.md },
});
