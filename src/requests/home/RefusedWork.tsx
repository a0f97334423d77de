/*
 * Gathers the user's failed items from three queues, for steps, photos and videos, into one banner
 * with the reasons and the ways out. The functions of refusedRules turn the raw items into blocks,
 * and each block then acts on the queue its items came from. No state is kept here: an item that
 * leaves its queue or is no longer failed drops out at the next render, and the banner goes with
 * the last one.
 */
import { useQuery } from "@tanstack/react-query";
import { ScrollView, StyleSheet, View } from "react-native";
import { useSession } from "@/core/session";
import { LocalImage } from "@/media/LocalImage";
import { plural } from "@/model/text/texts";
import { useActionQueue } from "@/sync/actionProvider";
import { phoneVideos } from "@/sync/phoneVideos";
import { useUploadQueue } from "@/sync/uploadProvider";
import { useOwnItems } from "@/sync/useQueue";
import { Banner } from "@/ui/Banner";
import { Entry } from "@/ui/Entry";
import { type Line, Lines } from "@/ui/Lines";
import { radius, spacing } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { activeRequests } from "../queries";
import { dismissStep, dropStep } from "../steps/dismissStep";
import {
  type RefusedPhotos,
  type RefusedStep,
  type RefusedVideo,
  refusedPhotos,
  refusedSteps,
  refusedVideos,
} from "./refusedRules";

/**
 * Shared by all three queues, and defined outside the component so that it stays the same function
 * from render to render.
 */
const isRefused = ({ status }: { status: string }) => status === "failed";

/**
 * All that the server has refused of the user's work, with the ways out. A request that was given to somebody else is
 * on no list of his any more, so its card can't tell him.
 */
export function RefusedWork() {
  const userId = useSession().user?.id;
  const steps = useOwnItems(useActionQueue(), userId, isRefused);
  const photos = useOwnItems(useUploadQueue(), userId, isRefused);
  const videos = useOwnItems(phoneVideos.queue, userId, isRefused);
  // enabled: false means that this only reads what is already cached and doesn't fetch on its own.
  // With nothing cached, listed is undefined, and the rules below are called with that.
  const listed = useQuery({ ...activeRequests(false), enabled: false }).data?.items;
  // Counts single items, not blocks: one step, a block of three photos and one video make 5.
  const count = steps.length + photos.length + videos.length;
  if (count === 0) return null;
  return (
    <Banner
      testID="refused-work"
      tone="crit"
      title={`Сервер не принял · ${count}`}
      body={`Прочитайте ${plural(count, "причину", "причины", "причины")} и решите, что делать`}
    >
      {refusedSteps(steps, listed).map((refused) => (
        <Step key={refused.key} refused={refused} />
      ))}
      {refusedPhotos(photos, listed).map((refused) => (
        <Photos key={refused.key} refused={refused} />
      ))}
      {refusedVideos(videos, listed).map((refused) => (
        <Video key={refused.key} refused={refused} />
      ))}
    </Banner>
  );
}

function Step({ refused: { step, lines, requestId, isListed } }: { refused: RefusedStep }) {
  const queue = useActionQueue();
  // A report holds what the user wrote and, as the question below tells him, exists only on this
  // phone. So it alone can be given back to the form, and it alone is asked about before it is
  // deleted.
  const isReport = step.code === "COMPLETE";
  // The failure text promises that the report is still in the queue, so dismissStep must not take
  // it out before the draft is saved.
  const giveBack = useChange({
    send: () => dismissStep(step, queue),
    refused: ["Черновик не сохранён", "Отчёт остался в очереди. Повторите попытку."],
  });
  // For any step but a report, ask returns false instead of a question.
  const remove = useChange({
    ask: () =>
      isReport && {
        title: "Удалить отчёт?",
        text: "Он есть только на этом телефоне.",
        yes: "Удалить",
        no: "Оставить",
        destructive: true,
      },
    send: () => dropStep(step, queue),
  });
  // A listed report can be opened or given back, but not deleted here. An unlisted one can only be
  // deleted, since the way back leads through a request he no longer has. Any other step can be
  // removed, and its request opened if it is listed.
  return (
    <Entry testID={`refused-${step.code}`}>
      <Lines of={lines} />
      <Ways
        of={[
          isListed && { text: "Открыть заявку", to: `/request/${requestId}` },
          isReport && isListed && { text: "Понятно, вернуть отчёт в форму", press: () => giveBack.run() },
          !(isReport && isListed) && {
            text: isReport ? "Удалить отчёт" : "Понятно, убрать",
            press: () => remove.run(),
          },
        ]}
      />
    </Entry>
  );
}

function Photos({ refused: { photos, lines, requestId, isListed } }: { refused: RefusedPhotos }) {
  const queue = useUploadQueue();
  const remove = useChange({
    ask: () => ({
      title: photos.length > 1 ? "Удалить снимки?" : "Удалить снимок?",
      text: "Они не будут отправлены.",
      yes: "Удалить",
      no: "Оставить",
      destructive: true,
    }),
    // Removes the whole block, by the ids of the photos it was drawn with, so the question above
    // speaks of one or several by the same array.
    send: async () => {
      for (const { id } of photos) queue.discard(id);
    },
  });
  // Goes through the whole block too, but without a question, because sending again throws nothing
  // away.
  const sendAgain = () => {
    for (const { id } of photos) queue.retry(id);
  };
  return (
    <Entry testID="refused-photos">
      <Lines of={lines} />
      <ScrollView horizontal contentContainerStyle={styles.row}>
        {photos.map(({ id, uri }) => (
          <LocalImage key={id} uri={uri} style={styles.thumb} />
        ))}
      </ScrollView>
      <Ways
        of={[
          isListed && { text: "Открыть заявку", to: `/request/${requestId}` },
          { text: "Отправить снова", press: sendAgain },
          { text: "Удалить", press: () => remove.run() },
        ]}
      />
    </Entry>
  );
}

/**
 * Unlike photos, a refused video has no way to be sent again: it can only be deleted, or its
 * request opened.
 */
function Video({ refused: { video, lines, requestId, isListed } }: { refused: RefusedVideo }) {
  const remove = useChange({
    ask: () => ({
      title: "Удалить видео?",
      text: "Оно не будет отправлено.",
      yes: "Удалить",
      no: "Оставить",
      destructive: true,
    }),
    // The same queue object that RefusedWork reads its videos from; it comes from a module, not
    // from a hook as the other two do.
    send: async () => phoneVideos.queue.discard(video.id),
  });
  return (
    <Entry testID="refused-video">
      <Lines of={lines} />
      <Ways
        of={[
          isListed && { text: "Открыть заявку", to: `/request/${requestId}` },
          { text: "Удалить", press: () => remove.run() },
        ]}
      />
    </Entry>
  );
}

/** What the user can do about it, side by side where there is room. */
function Ways({ of: ways }: { of: Line[] }) {
  // An entry may be false, which is how callers leave out a way that doesn't apply, as in
  // `isListed && {…}`.
  return (
    <View style={styles.ways}>
      <Lines of={ways} />
    </View>
  );
}

const styles = StyleSheet.create({
  ways: { flexDirection: "row", flexWrap: "wrap", columnGap: spacing.xl },
  row: { gap: spacing.sm },
  thumb: { width: 88, height: 66, borderRadius: radius.md },
});
