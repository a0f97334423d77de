/*
 * Shows a repair's photos and videos from the server, the progress of videos being added, and
 * those waiting in the phone's queue, with buttons to add more. A picked video goes through
 * addVideo, whose outcome decides what the user is told, while a photo is sent at once and has no
 * queue behind it. The Wi-Fi setting is shared: the switch and the lines of the waiting videos
 * read it from the same store.
 */
import { useEffect } from "react";
import { StyleSheet, Text, View } from "react-native";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { appears } from "@/core/taken";
import { ask, tell } from "@/device/dialogs";
import { takePhoto } from "@/media/takePhoto";
import { sendPhoto } from "@/media/uploadPicked";
import { pickVideo, VideoError } from "@/media/videos";
import type { ArchiveFile } from "@/model/requests/archiveFiles";
import { REPAIR_MEDIA_MAX } from "@/model/requests/archiveKinds";
import { phoneVideos, setWifiOnly, videoSettings, wifiOnly } from "@/sync/phoneVideos";
import { useRequestItems } from "@/sync/useQueue";
import { isHeld, type QueuedVideo } from "@/sync/videoQueue";
import { Fold } from "@/ui/Fold";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { SwitchRow } from "@/ui/SwitchRow";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useRule } from "@/ui/useRule";
import { addVideo, type VideoOutcome, videosUnderWay } from "./addVideo";
import { type FilesIn, MediaTiles } from "./MediaTiles";
import { queuedVideoLine, repairMedia } from "./repairMediaRules";

interface Props<T> extends FilesIn<T> {
  requestId: string;
  /** The request's archive files, of all kinds. */
  files: readonly ArchiveFile[];
  canAdd: boolean;
  /** Photos may be added too. */
  photos?: boolean;
  canDelete(file: ArchiveFile): boolean;
  /** One of several on a screen: the buttons are folded, and one `WifiOnlySwitch` stands above them all. */
  isOfMany?: boolean;
}

/** Photos and videos of a repair, with the videos that still wait on the phone. */
export function RepairMediaSection<T>(props: Props<T>) {
  // What remains in `shownIn` is `record` and `filesOf`, passed on untouched to the tiles and to
  // AddMedia.
  const { requestId, files, canAdd, photos, canDelete, isOfMany, ...shownIn } = props;
  const { text, tone } = useTheme();
  const media = repairMedia(files);
  const userId = useSession().user?.id;
  // A video with no user is shown to whoever is signed in, one of another user is not. For Anna,
  // videos of "anna" and of nobody stay and one of "boris" is dropped. Held videos are left out
  // whoever owns them.
  const queued = useRequestItems(phoneVideos.queue, requestId).filter(
    (video) => (!video.userId || video.userId === userId) && !isHeld(video),
  );
  // Videos of other requests or users map to an empty list, which `flatMap` drops, so they leave
  // no blank line. The result is one string and not an array because equal strings compare as
  // equal, while a new array would differ each time.
  const status = useRule(videosUnderWay, (all) =>
    Object.values(all)
      .flatMap((video) => (video?.requestId === requestId && video.userId === userId ? video.status : []))
      .join("\n"),
  );
  const onlyWifi = useWifiOnly();
  // `void` keeps the promise from being returned: React would take what an effect returns for its
  // cleanup function.
  useEffect(() => void phoneVideos.start(), []);

  // An empty section stays visible to those who may add, since the buttons are all it has to
  // offer.
  if (media.length === 0 && queued.length === 0 && !canAdd) return null;
  // The limit is held against the media on the record; videos in the queue are not in that number.
  // When a condition fails, `add` is a falsy value, and then neither the fold nor the buttons
  // appear.
  const add = canAdd && userId && media.length < REPAIR_MEDIA_MAX && (
    <AddMedia requestId={requestId} userId={userId} photos={photos} {...shownIn} />
  );
  return (
    <View style={styles.section}>
      <MediaTiles files={media} canDelete={canDelete} {...shownIn} />
      {!!status && (
        <Text aria-live="polite" style={[text.secondary, tone.warn]}>
          {status}
        </Text>
      )}
      {queued.map((video) => (
        <QueuedVideoLines key={video.id} video={video} onlyWifi={onlyWifi} />
      ))}
      {canAdd && !isOfMany && <WifiOnlySwitch />}
      {add && isOfMany ? <Fold title="Добавить фото или видео">{add}</Fold> : add}
    </View>
  );
}

function useWifiOnly(): boolean {
  // The result is dropped on purpose: the value shown comes from `videoSettings`, so all users of
  // this hook follow the same setting.
  useEffect(() => void wifiOnly(), []);
  return useRule(videoSettings, (settings) => settings.wifiOnly);
}

export function WifiOnlySwitch() {
  // A failed write is passed over in silence. The switch has no state of its own, so it goes on
  // showing what `videoSettings` holds.
  const choose = (flag: boolean) => void setWifiOnly(flag).catch(() => {});
  return <SwitchRow label="Видео — только по Wi-Fi" value={useWifiOnly()} onChange={choose} />;
}

function QueuedVideoLines({ video, onlyWifi }: { video: QueuedVideo; onlyWifi: boolean }) {
  const { queue } = phoneVideos;
  // Only a failed video offers to be sent again; one that waits can just be removed.
  const isRefused = video.status === "failed";
  const remove = async () => {
    const question = { title: "Удалить видео?", text: "Оно не будет отправлено.", yes: "Удалить" };
    // Nothing is discarded until the question is answered with yes.
    if (await ask({ ...question, no: "Оставить", destructive: true })) queue.discard(video.id);
  };
  return (
    <Group>
      <Lines
        of={[
          { text: queuedVideoLine(video, onlyWifi), kind: "secondary", tone: isRefused ? "crit" : "warn" },
        ]}
      />
      <Lines
        across
        belowText
        of={[
          isRefused && { text: "Отправить снова", press: () => queue.retry(video.id) },
          { text: "Убрать", tone: "crit", press: remove },
        ]}
      />
    </Group>
  );
}

/**
 * The mapped type demands an entry for each outcome, so a new one in VideoOutcome won't compile
 * until it has its text here.
 */
const OUTCOMES: { readonly [O in VideoOutcome]: readonly [title: string, text?: string] } = {
  sent: ["Видео приложено"],
  queued: ["Видео сохранено", "Нет связи — отправится само, когда появится сеть."],
  wifi: ["Видео сохранено", "Отправится по Wi-Fi: включено «Только по Wi-Fi»."],
};

interface AddProps<T> extends FilesIn<T>, Pick<Props<T>, "requestId" | "photos"> {
  userId: string;
}

function AddMedia<T>({ requestId, userId, photos, record, filesOf }: AddProps<T>) {
  const video = useChange({
    send: async (fromCamera: boolean) => {
      const picked = await pickVideo(fromCamera);
      // Giving up the choice yields an empty result, which passes through as the outcome, and
      // `done` then says nothing.
      return picked && addVideo(requestId, userId, picked);
    },
    taken: "onPhone",
    refresh: [record.queryKey],
    refused: (failure) => {
      // A VideoError or an ApiError brings a message that is shown as it is; for other failures
      // the user reads only the advice to repeat.
      const isOurs = failure instanceof VideoError || failure.name === "ApiError";
      void tell("Видео не приложено", isOurs ? failure.message : "Повторите");
    },
    done: (outcome) => {
      if (outcome) void tell(...OUTCOMES[outcome]);
    },
  });
  const photo = useChange<void, unknown>({
    send: async (_, { user }) => {
      const picture = await takePhoto();
      if (!picture) return;
      const fields = { kind: "REPAIR_PHOTO" };
      await sendPhoto(at("requests", requestId, "archive-files"), picture, {
        fields,
        name: "repair.jpg",
        user,
      });
    },
    // The answer of sendPhoto isn't used, so there is no id to look for. The new photo is known by
    // its kind and by who created it.
    taken: () =>
      appears(
        "photo",
        record,
        filesOf,
        ({ kind, createdById }) => kind === "REPAIR_PHOTO" && createdById === userId,
      ),
    refused: ["Фото не приложено", "Проверьте связь и повторите"],
  });
  // Either change disables all the buttons, so a photo and a video can't be started from here at
  // the same time.
  const busy = video.busy || photo.busy;
  return (
    <SideBySide buttons>
      <PrimaryButton
        secondary
        title="Снять видео"
        busy={video.busy}
        disabled={busy}
        onPress={() => video.run(true)}
      />
      <PrimaryButton secondary title="Видео из галереи" disabled={busy} onPress={() => video.run(false)} />
      {photos && (
        <PrimaryButton
          secondary
          title="Фото ремонта"
          busy={photo.busy}
          disabled={busy}
          onPress={() => photo.run()}
        />
      )}
    </SideBySide>
  );
}

const styles = StyleSheet.create({ section: { gap: spacing.lg } });
