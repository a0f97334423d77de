/*
 * Hands in a contractor's works: a photo of the act, a report and a price. The text fields live in
 * the form store, while the photo is component state, and both meet in the form's body function.
 * Sending uploads a newly taken act first and then completes the request. Success removes the
 * temporary photo, tells the user and leaves the screen. An act that is already attached, named by
 * the route parameter, makes a new photo optional.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { LocalImage } from "@/media/LocalImage";
import { PhotoButtons } from "@/media/PhotoButtons";
import { DOCUMENT_MAX_DIMENSION } from "@/media/photoSizes";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { round2 } from "@/model/money/rounding";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { numberError } from "@/model/text/decimals";
import { preconditionFailures } from "@/sync/queueTexts";
import { refusalOf } from "@/ui/changeRules";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { noteKeystroke } from "@/ui/keystrokes";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Refusal } from "@/ui/Refusal";
import { radius, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { requestDetail } from "../queries";
import { type ExternalReport, externalLacks, externalReport } from "./externalCompleteRules";

/**
 * Refusals on these fields are matched by name: file is the upload's part name and also the name
 * of the Refusal line under the photo.
 */
const FIELDS = ["file", "engineerReport", "price"];

/** Where the office hands in the works of a contractor who does not use the platform. */
export function ExternalCompleteScreen() {
  const { text } = useTheme();
  // `act`: the name of the act that the request has already.
  const { id, act } = useLocalSearchParams<{ id: string; act?: string }>();
  const leave = useLeave();
  const form = useForm({ engineerReport: "", price: "" });
  const [photo, setPhoto] = useState<PickedPhoto | null>(null);
  const complete = useChange({
    // The act is taken out of the report here, so the JSON body of the second call carries the
    // report fields alone.
    send: async ({ act: picked, ...body }: ExternalReport & { act: PickedPhoto | null }, { key, user }) => {
      // The upload is awaited before the completion, so if it fails the request is not completed.
      // It carries the idempotency key. When the attached act is kept, picked is null and only the
      // completion is sent.
      if (picked) {
        const form = await formOf({}, { file: photoPart(picked, "act") });
        await api(at("requests", id, "external-act"), { form, idempotencyKey: key });
      }
      return api<RequestDetail>(at("requests", id, "external-complete"), { method: "POST", body, user });
    },
    // The status alone would also fit works handed in with other figures, so report and price must
    // match what was sent. The price is rounded before it is compared.
    taken: ({ engineerReport, price }) =>
      becomes(
        requestDetail(id),
        (read) =>
          read.status === "COMPLETED_BY_ENGINEER" &&
          read.engineerReport === engineerReport &&
          read.externalPrice === round2(price),
      ),
    refresh: [["requests"]],
    fields: FIELDS,
    // Unmet preconditions, one per line, take the place of the general message; with none, the
    // joined text is empty and the message is used. A null message opens no dialog at all, even if
    // there are unmet preconditions.
    refused: (failure) => {
      const { message } = refusalOf(failure, FIELDS, "Проверьте связь");
      const unmet = failure instanceof ApiError ? preconditionFailures(failure.details) : [];
      if (message !== null) void tell("Не сохранено", unmet.join("\n") || message);
    },
    // The temporary file is dropped only after success, so a refused attempt can be sent again
    // with the same photo. Without a photo the path passed is undefined.
    done: () => {
      void removeTemporary(photo?.uri);
      void tell("Работы сданы", "Проверьте и примите работы в карточке заявки");
      leave();
    },
  });
  return (
    <FormScreen
      of={form}
      body={(typed) => {
        // Null means that there is nothing to send yet. With an attached act and no new photo the
        // body is the report plus a null act, which makes send skip the upload.
        const report = photo || act ? externalReport(typed) : null;
        return report && { ...report, act: photo };
      }}
      lacks={(typed) => [!photo && !act && "акт подрядчика", ...externalLacks(typed)]}
      change={complete}
      save="Работы сданы"
    >
      <Text style={text.heading}>{act ? `Акт подрядчика — приложен: ${act}` : "Акт подрядчика"}</Text>
      <ActPhoto photo={photo} onChange={setPhoto} />
      <Refusal of="file" />
      <FormField
        of={form}
        name="engineerReport"
        label="Что сделал подрядчик"
        placeholder="Заменили рукав высокого давления стрелы"
        multiline
        numberOfLines={4}
      />
      <FormField
        of={form}
        name="price"
        label="Сумма по акту, ₽"
        placeholder="например, 18500"
        keyboardType="decimal-pad"
        error={({ price }) => numberError(price)}
      />
    </FormScreen>
  );
}

interface ActPhotoProps {
  photo: PickedPhoto | null;
  onChange(photo: PickedPhoto | null): void;
}

/**
 * Keeps no state of its own: the screen holds the photo, and passing null up brings the camera
 * buttons back in place of the picture.
 */
function ActPhoto({ photo, onChange }: ActPhotoProps) {
  if (photo) {
    return (
      <>
        <LocalImage uri={photo.uri} fit="contain" style={styles.photo} accessibilityLabel="Акт подрядчика" />
        <PrimaryButton
          secondary
          title="Убрать фото"
          onPress={() => {
            noteKeystroke();
            onChange(null);
          }}
        />
      </>
    );
  }
  // The document size limit is used here because the picture is of a paper act.
  return <PhotoButtons take="Снять акт" maxDimension={DOCUMENT_MAX_DIMENSION} onPhoto={onChange} />;
}

const styles = StyleSheet.create({
  photo: { width: "100%", height: 320, borderRadius: radius.md },
});
