/*
 * Sends the answer to one clarification question, either typed with an optional photo or as a
 * fixed text on one tap. Both components share useAnswer, which turns the input into a form for a
 * PATCH and tells useThreadChange how to recognise the answer in a thread. The text is kept in the
 * form store and the photo in local state until the button hands both to run.
 */
import { useState } from "react";
import { Text } from "react-native";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { PickedPhotos } from "@/media/PickedPhotos";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import type { RequestClarification } from "@/model/requests/clarifications";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { answerIsReady, showsStep } from "./clarificationRules";
import { useThreadChange } from "./useThreadChange";

interface Props {
  requestId: string;
  item: RequestClarification;
}

interface Answer {
  answer: string;
  photo?: PickedPhoto;
}

function useAnswer(requestId: string, itemId: string, done?: () => void) {
  return useThreadChange(requestId, {
    step: async ({ answer, photo }: Answer) => {
      const file = photo && photoPart(photo, "photo.jpg");
      return { to: [itemId, "answer"], method: "PATCH", form: await formOf({ answer }, { file }) };
    },
    // The request carries a form, so the input is repeated here as a plain body: showsStep
    // compares its text with the stored answer and, when there is a photo, also requires hasPhoto.
    shows: (now, before, sent) => showsStep(now, before, { to: [itemId, "answer"], body: { ...sent } }),
    refresh: [["operator", "clarifications"]],
    done,
  });
}

export function AnswerForm({ requestId, item, close }: Props & { close(): void }) {
  const { text } = useTheme();
  const form = useForm({ answer: "" });
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  // The picker is limited to one photo, so the first entry is the whole choice, and undefined when
  // nothing was picked.
  const [photo] = photos;
  const ready = useRule(form, ({ answer }) => answerIsReady(item, answer, !!photo));
  const send = useAnswer(requestId, item.id, () => {
    // This waits for done because the send still needs the picked file.
    void removeTemporary(photo?.uri);
    close();
  });
  return (
    <>
      {item.textAnswer === "HOURS" && (
        <Text style={text.secondary}>Укажите моточасы текстом. Фото по желанию.</Text>
      )}
      <FormField of={form} name="answer" label="Ответ на вопрос" multiline maxLength={1000} />
      <PickedPhotos photos={photos} onChange={setPhotos} limit={1} label="Фото к ответу" />
      <PrimaryButton
        title="Отправить ответ"
        busy={send.busy}
        disabled={!ready}
        onPress={() => send.run({ answer: form.get().answer, photo })}
      />
      <Failure of={[send]} />
    </>
  );
}

const NO_CODE = "Кода ошибки нет";

/** Answers by one tap that the machine shows no error code. */
export function NoErrorCode({ requestId, item }: Props) {
  const send = useAnswer(requestId, item.id);
  return (
    <>
      <PrimaryButton
        secondary
        title={NO_CODE}
        busy={send.busy}
        onPress={() => send.run({ answer: NO_CODE })}
      />
      <Failure of={[send]} />
    </>
  );
}
