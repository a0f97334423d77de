/*
 * Shows the parts that have come for a service request and lets the engineer confirm each receipt
 * with one photo. The list is read again at an interval, and each entry shows its lines, its proof
 * photo if there is one, and a confirmation form if the receipt allows it. A confirmation sends
 * the photo with the order's id and arrival time, and is recognised by finding that same receipt
 * confirmed in the list.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { becomes } from "@/core/taken";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { PickedPhotos } from "@/media/PickedPhotos";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import type { EngineerPartReceipt } from "@/model/parts/marketRecords";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { radius } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { engineerPartReceipts } from "../queries";
import { receiptLines } from "./repairPartTexts";

const POLL_MS = 30_000;

/** Ordered parts that have come: their engineer confirms with a photo that he has them. */
export function EngineerPartReceipts({ requestId }: { requestId: string }) {
  const { data: receipts = [] } = useQuery({
    ...engineerPartReceipts(requestId),
    refetchInterval: POLL_MS,
  });
  // The list defaults to empty, so the section is also absent while the first read is under way or
  // has failed.
  if (receipts.length === 0) return null;
  return (
    <Section title="Получение запчастей инженером">
      <Entries of={receipts} by={(receipt) => `${receipt.orderId} ${receipt.receivedAt}`}>
        {(receipt) => (
          <>
            <Lines of={receiptLines(receipt)} />
            {receipt.photoUrl && <Proof url={receipt.photoUrl} />}
            {receipt.canConfirm && <Confirmation requestId={requestId} receipt={receipt} />}
          </>
        )}
      </Entries>
    </Section>
  );
}

/**
 * A component of its own because usePhotoViewer is a hook, which may not be called inside the
 * callback that renders the entries.
 */
function Proof({ url }: { url: string }) {
  const { open, viewer } = usePhotoViewer([{ id: url, url }]);
  return (
    <>
      <OpenablePhoto onOpen={() => open(0)}>
        <AuthImage url={url} thumb={false} style={styles.photo} />
      </OpenablePhoto>
      {viewer}
    </>
  );
}

interface ConfirmationProps {
  requestId: string;
  receipt: EngineerPartReceipt;
}

/**
 * Each receipt has its own instance, so a photo picked for one delivery, and the progress or
 * failure of sending it, does not show on another.
 */
function Confirmation({ requestId, receipt: { orderId, receivedAt } }: ConfirmationProps) {
  const [photos, setPhotos] = useState<readonly PickedPhoto[]>([]);
  // Undefined until a photo is picked, which keeps the button disabled; the limit of one means
  // that no further photo is left unsent.
  const [photo] = photos;
  const confirm = useChange<PickedPhoto, EngineerPartReceipt[]>({
    send: async (picked) =>
      api(at("requests", requestId, "engineer-part-receipts", orderId), {
        method: "POST",
        form: await formOf({ receivedAt }, { file: photoPart(picked, "receipt.jpg") }),
      }),
    // Matches the arrival time as well as the order, since an order can come in several deliveries
    // and an earlier one, already confirmed, would otherwise pass for this one.
    taken: () =>
      becomes(engineerPartReceipts(requestId), (all) =>
        all.some((one) => one.orderId === orderId && one.receivedAt === receivedAt && !!one.confirmedAt),
      ),
    refresh: [["requests"]],
    refused: "here",
    // The temporary file is removed here and not in send, so that it is still there to be sent
    // again after a failure.
    done: (_, { uri }) => void removeTemporary(uri),
  });
  return (
    <>
      <PickedPhotos photos={photos} onChange={setPhotos} limit={1} label="Фото полученных запчастей" />
      <PrimaryButton
        title="Подтвердить получение"
        busy={confirm.busy}
        disabled={!photo}
        onPress={() => photo && confirm.run(photo)}
      />
      <Failure of={[confirm]} />
    </>
  );
}

const styles = StyleSheet.create({ photo: { width: "100%", height: 200, borderRadius: radius.md } });
