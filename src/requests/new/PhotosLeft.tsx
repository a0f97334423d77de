/*
 * Offers another try for the photos that did not upload with a new request, or a way on without
 * them. The request itself is not sent again. Each try sends what is still left, and the screen
 * ends through `onDone` when nothing is left or the user opens the request.
 */
import { useState } from "react";
import { Text } from "react-native";
import { uploadPickedWithRetry } from "@/media/uploadPicked";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { type Created, createdText, problemPhotosPath } from "./submitRequest";

interface Props {
  created: Created;
  onDone(request: RequestDetail): void;
}

/** The request exists, but some of its photos have not arrived. */
export function PhotosLeft({ created: { request, failedPhotos }, onDone }: Props) {
  const { colors, text } = useTheme();
  // Starts from the first failures and shrinks with each try. If three are left and one fails
  // again, the next try sends that one.
  const [left, setLeft] = useState(failedPhotos);
  // Worked out from `left`, so title and note follow the current failures.
  const [title, note] = createdText({ request, failedPhotos: left });
  const retry = useChange({
    send: (_, { user }) => uploadPickedWithRetry(problemPhotosPath(request.id), left, user),
    // Each photo has a key of its own.
    taken: "repeatable",
    refresh: [["requests"]],
    // An empty result means that everything has arrived.
    done: (failed) => (failed.length > 0 ? setLeft(failed) : onDone(request)),
  });
  return (
    <Screen>
      <Text role="heading" style={text.title}>
        {title}
      </Text>
      <Text role="alert" style={[text.body, { color: colors.warn }]}>
        {note}
      </Text>
      <PrimaryButton title="Повторить загрузку" busy={retry.busy} onPress={retry.run} />
      <PrimaryButton secondary title="Открыть заявку" disabled={retry.busy} onPress={() => onDone(request)} />
    </Screen>
  );
}
