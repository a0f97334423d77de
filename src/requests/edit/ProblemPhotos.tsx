/*
 * Shows a request's defect photos, uploads newly picked ones and deletes one on a long press.
 * Picked photos stay in local state only while they are on their way. When a batch has ended it is
 * taken out of that state and the request is read again, which brings the uploaded ones back among
 * the request's photos.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { ScrollView, StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { vanishes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { AuthImage } from "@/media/AuthImage";
import { PickedPhotos } from "@/media/PickedPhotos";
import type { PickedPhoto } from "@/media/takePhoto";
import { uploadPicked } from "@/media/uploadPicked";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { LIMITS } from "@/model/server/limits";
import { Tap } from "@/ui/Tap";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { requestDetail } from "../queries";

/** Photos of the defect. Adding and deleting them takes effect at once, apart from the form around. */
export function ProblemPhotos({ request: { id, photos } }: { request: RequestDetail }) {
  const { text } = useTheme();
  const queries = useQueryClient();
  const { queryKey } = requestDetail(id);
  const path = at("requests", id, "problem-photos");
  const [picked, setPicked] = useState<PickedPhoto[]>([]);
  // Photos of other kinds are neither shown here nor counted. What is left of the limit is worked
  // out from this list and never drops below 0, even if the request already has more than
  // MAX_PROBLEM_PHOTOS.
  const existing = photos.filter(({ kind }) => kind === "PROBLEM");

  // Takes one batch, and several may run at the same time. The whole batch leaves the picked
  // photos at the end, including those that failed, which is why the user is asked to add them
  // again.
  const upload = async (added: PickedPhoto[]) => {
    const failed = await uploadPicked(path, added);
    // Others may have been picked in the meantime: they are on their own way.
    setPicked((current) => current.filter((photo) => !added.includes(photo)));
    if (failed > 0)
      void tell("Не все фото загрузились", `${failed} не ушли — проверьте связь и добавьте снова`);
    // Done even after failures, since part of the batch may have arrived.
    void queries.invalidateQueries({ queryKey });
  };
  // Gets the full new selection, not just the additions. With a on its way and a and b now
  // selected, only b is uploaded; taking a photo out of the selection leaves nothing added and
  // starts no upload.
  const pick = (now: PickedPhoto[]) => {
    // Those picked before may have arrived while the camera was open.
    const added = now.filter((photo) => !picked.includes(photo));
    // Must come before the upload: the batch is filtered out of the state when it ends, so it has
    // to be there first.
    setPicked(now);
    if (added.length > 0) void upload(added);
  };
  // Run with a photo's id, which send and taken both receive, so one change serves all the
  // thumbnails.
  const remove = useChange<string, unknown>({
    ask: () => ({
      title: "Удалить фото?",
      text: "Инженер его больше не увидит.",
      yes: "Удалить",
      no: "Оставить",
      destructive: true,
    }),
    send: (photoId) => api(`${path}${at(photoId)}`, { method: "DELETE" }),
    taken: (photoId) => vanishes(requestDetail(id), (read) => read.photos, photoId),
    refused: () => void tell("Не удалось удалить фото"),
  });

  return (
    <>
      {existing.length > 0 && (
        <View style={styles.block}>
          <Text style={text.secondary}>Фото неисправности</Text>
          <ScrollView horizontal contentContainerStyle={styles.row}>
            {existing.map((photo, index) => (
              <Tap
                key={photo.id}
                aria-label={`Удалить фото неисправности ${index + 1}`}
                onLongPress={() => remove.run(photo.id)}
              >
                <AuthImage url={photo.url} style={styles.thumb} />
              </Tap>
            ))}
          </ScrollView>
        </View>
      )}
      <PickedPhotos
        photos={picked}
        onChange={pick}
        limit={Math.max(0, LIMITS.MAX_PROBLEM_PHOTOS - existing.length)}
        label={existing.length > 0 ? "Добавить фото" : "Фото неисправности"}
      />
    </>
  );
}

const styles = StyleSheet.create({
  block: { gap: spacing.sm },
  row: { gap: spacing.sm },
  thumb: { width: 88, height: 66, borderRadius: radius.md },
});
