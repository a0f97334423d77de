/*
 * Shows archive files as a wrapping row of tiles, each with its label and, where the caller allows
 * it, a way to delete it. Repair photos open in a shared viewer, and other files are drawn as
 * videos that open through a link fetched at the tap. The record the files came from is passed
 * along with a function that finds them in it, so the tiles can serve records of different shapes.
 */
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { Query } from "@/core/readNow";
import { apiBaseUrl } from "@/core/server";
import { vanishes } from "@/core/taken";
import { openLink } from "@/device/links";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import type { ArchiveFile } from "@/model/requests/archiveFiles";
import { ARCHIVE_FILE_LABELS } from "@/model/requests/archiveKinds";
import { Lines } from "@/ui/Lines";
import { Tap } from "@/ui/Tap";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useLargeText } from "@/ui/useLargeText";
import { sizeLabel } from "./repairMediaRules";

/** The record that shows the files, and where they stand in it. */
export interface FilesIn<T> {
  record: Query<T>;
  filesOf(record: T): readonly ArchiveFile[];
}

interface Props<T> extends FilesIn<T> {
  files: readonly ArchiveFile[];
  /**
   * Asked for each file on its own, so one row can mix files with and without the delete line.
   */
  canDelete(file: ArchiveFile): boolean;
}

/**
 * Images take the full path with its `/api/v1` prefix, while `api` calls below take the bare
 * result of `at`.
 */
const pathOf = (id: string, part: "file" | "poster") => `/api/v1${at("archive-files", id, part)}`;

/** Photos that open over the whole screen, and videos that open in a player. */
export function MediaTiles<T>({ files, canDelete, record, filesOf }: Props<T>) {
  const { text } = useTheme();
  const isLarge = useLargeText();
  // Videos are left out, so a photo's place here differs from its place among the tiles. For
  // video, photo A, video, photo B the list is A, B, and tapping B, the fourth tile, has to open
  // index 1. That is why the tile looks its index up by id.
  const photos = files
    .filter(({ kind }) => kind === "REPAIR_PHOTO")
    .map(({ id }) => ({ id, url: pathOf(id, "file") }));
  const { open, viewer } = usePhotoViewer(photos);
  // One change serves all tiles; the file to delete is given at `run`, and its name stands in the
  // question. After the request, `vanishes` is given the record, the way to its files and the id
  // that should be gone from it.
  const remove = useChange<ArchiveFile, unknown>({
    ask: ({ name }) => ({ title: "Удалить?", text: name, yes: "Удалить", destructive: true }),
    send: ({ id }) => api(at("archive-files", id), { method: "DELETE" }),
    taken: ({ id }) => vanishes(record, filesOf, id),
    refused: ["Не удалено", "Повторите"],
  });
  // Has to stay below the hooks: a list that becomes empty would otherwise change how many of them
  // run, which React doesn't allow.
  if (files.length === 0) return null;
  return (
    <View style={styles.tiles}>
      {files.map((file) => (
        <View key={file.id} style={[styles.tile, isLarge && styles.whole]}>
          {file.kind === "REPAIR_PHOTO" ? (
            <OpenablePhoto
              label={file.name}
              onOpen={() => open(photos.findIndex(({ id }) => id === file.id))}
            >
              <AuthImage url={pathOf(file.id, "file")} thumb={false} style={styles.picture} />
            </OpenablePhoto>
          ) : (
            <VideoTile file={file} />
          )}
          <Text style={text.caption}>{ARCHIVE_FILE_LABELS[file.kind]}</Text>
          {canDelete(file) && (
            <Lines
              belowText
              of={[{ text: "Удалить", kind: "caption", tone: "crit", press: () => remove.run(file) }]}
            />
          )}
        </View>
      ))}
      {viewer}
    </View>
  );
}

/**
 * A component of its own because each video needs its own useChange, and a hook can't be called
 * inside the `map` over the files.
 */
function VideoTile({ file: { id, name, poster, sizeBytes } }: { file: ArchiveFile }) {
  const { colors, text, tone } = useTheme();
  const play = useChange({
    send: async () => {
      // The link is asked for anew at each tap and not kept. The answer holds only the part after
      // the server's base address, so the two are joined before opening. If either step rejects,
      // the user sees the same refusal.
      const { url } = await api<{ url: string }>(at("archive-files", id, "stream-link"), { method: "POST" });
      await openLink(apiBaseUrl() + url);
    },
    taken: "onPhone",
    refused: ["Видео не открылось", "Повторите"],
  });
  // With a poster the name is left out of the picture and stands only in the `aria-label`; without
  // one it is also written under the sign.
  return (
    <Tap
      aria-label={`Смотреть ${name}`}
      onPress={() => play.run()}
      style={[styles.video, { backgroundColor: colors.iron }]}
    >
      {poster && <AuthImage url={pathOf(id, "poster")} thumb={false} style={styles.poster} />}
      <Text style={[text.heading, poster && styles.onPoster]}>▶</Text>
      {!poster && (
        <Text numberOfLines={2} style={[text.caption, tone.ash, styles.name]}>
          {name}
        </Text>
      )}
      <Text style={[text.caption, tone.ash, poster && [styles.onPoster, styles.strip]]}>
        {sizeLabel(sizeBytes)}
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: "row", flexWrap: "wrap", gap: spacing.md },
  tile: { width: 120, gap: spacing.xs },
  whole: { width: "100%" },
  picture: { width: "100%", height: 90, borderRadius: radius.md },
  video: {
    minHeight: 90,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radius.md,
    overflow: "hidden",
  },
  poster: StyleSheet.absoluteFill,
  // The poster is dark or light as it likes, so what stands on it brings its own ground.
  onPoster: { color: "#fff", backgroundColor: "#000000B3", paddingHorizontal: spacing.xs },
  strip: { position: "absolute", bottom: 0, width: "100%", textAlign: "center" },
  name: { textAlign: "center", paddingHorizontal: spacing.xs },
});
