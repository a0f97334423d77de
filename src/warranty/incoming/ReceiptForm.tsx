/*
 * Records that a shipped part has reached the claim's recipient. Whether the shipment has a
 * removed unit decides what receiptOf returns: serial, condition and note for a unit, the note
 * alone otherwise, and null while something required is missing. The shape of that receipt then
 * picks how it is sent, with photos or as a plain body, and hasReceipt looks for the same values
 * in the claim. Photos stay in component state until the receipt is done.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { api } from "@/core/api";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { becomes } from "@/core/taken";
import { LocalImage } from "@/media/LocalImage";
import { PhotoButtons } from "@/media/PhotoButtons";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { dots } from "@/model/text/texts";
import { CLAIM_SHIPMENT_LIMITS } from "@/model/warranty/claimCodes";
import type { ClaimShipment, ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { claimPath, touchedOn } from "../claimSide";
import { incomingClaim } from "../queries";
import { hasReceipt, isOtherSerial, type Receipt, receiptOf } from "./incomingCardRules";

interface Props {
  claim: ManufacturerClaim;
  /** As it was last read: its sender may change it until it has arrived. */
  shipment: ClaimShipment;
  close(): void;
}

interface Sent {
  receipt: Receipt;
  photos: readonly PickedPhoto[];
}

/** The part has arrived. A unit removed from a machine is compared with what its sender wrote. */
export function ReceiptForm({ claim, shipment, close }: Props) {
  const { removedUnit, version: shipmentVersion } = shipment;
  const form = useForm({ serial: "", condition: "", note: "" });
  const [photos, setPhotos] = useState<readonly PickedPhoto[]>([]);
  // Changes the label of the note and makes it required. The form opens with an empty serial,
  // which already counts as another number when the sender gave one, so the note is asked for
  // until the numbers agree.
  const isOther = useRule(form, ({ serial }) => isOtherSerial(removedUnit, serial));
  const receive = useChange({
    send: async ({ receipt, photos: taken }: Sent) => {
      const path = claimPath({ claim, incoming: true }, "shipment", "received");
      // The serial key tells the two shapes of a receipt apart. A unit received without a readable
      // number still has the key, with an empty string, and so takes the path with photos below.
      if (!("serial" in receipt)) return api(path, { method: "POST", body: receipt });
      const files = taken.map((photo, index) => photoPart(photo, `receipt-${index + 1}.jpg`));
      // The shipment's version goes along with the receipt because the serial was compared with
      // what that version said.
      return api(path, { form: await formOf({ shipmentVersion, ...receipt }, { files }) });
    },
    // Only the texts of the receipt are compared; the photos play no part in recognising it.
    taken: ({ receipt }) => becomes(incomingClaim(claim.id), (now) => hasReceipt(now, receipt)),
    refresh: touchedOn({ incoming: true }),
    refused: ["here", "Приёмка не сохранена"],
    // The temporary files are removed here and not right after sending, because a repeated attempt
    // has to read them by the same uri. The removal is not awaited, so the form closes without
    // waiting for the disk.
    done: () => {
      for (const { uri } of photos) void removeTemporary(uri);
      close();
    },
  });
  // A null from receiptOf passes straight through, and the photos are joined only to a complete
  // receipt.
  const body = (typed: Parameters<typeof receiptOf>[1]): Sent | null => {
    const receipt = receiptOf(removedUnit, typed);
    return receipt && { receipt, photos };
  };
  return (
    <Form
      of={form}
      body={body}
      lacks={({ condition, note }) => [
        !condition.trim() && "состояние узла",
        isOther && !note.trim() && "пояснение расхождения",
      ]}
      change={receive}
      save="Сохранить приёмку"
      cancel={close}
    >
      {removedUnit && (
        <>
          <Lines of={[dots("Номер в отправке", removedUnit.serial || "не указан")]} />
          <FormField
            of={form}
            name="serial"
            label="Номер при получении"
            maxLength={100}
            autoCapitalize="characters"
            autoCorrect={false}
          />
          <FormField of={form} name="condition" label="Состояние узла" multiline maxLength={500} />
          <ReceiptPhotos photos={photos} onChange={setPhotos} disabled={receive.busy} />
        </>
      )}
      <FormField
        of={form}
        name="note"
        label={isOther ? "Пояснение расхождения" : "Комментарий"}
        multiline
        maxLength={1000}
      />
    </Form>
  );
}

const { MAX_RECEIPT_PHOTOS } = CLAIM_SHIPMENT_LIMITS;

interface PhotosProps {
  photos: readonly PickedPhoto[];
  /**
   * Takes a function of the kept photos and not a ready array: a photo arrives some time after the
   * button was pressed, and an array from that earlier render would undo changes made meanwhile.
   */
  onChange(change: (photos: readonly PickedPhoto[]) => readonly PickedPhoto[]): void;
  disabled: boolean;
}

/**
 * The limit is kept twice: the buttons disappear when the list is full, and slice cuts a photo
 * that arrives after that. Numbers follow the position, so when the first of three is removed, the
 * other two become 1 and 2, both in the titles and in the names of the sent files.
 */
function ReceiptPhotos({ photos, onChange, disabled }: PhotosProps) {
  return (
    <>
      {photos.length < MAX_RECEIPT_PHOTOS && (
        <PhotoButtons
          take="Снять фото"
          choose="Фото из галереи"
          refused={["here", "Не удалось открыть фото"]}
          disabled={disabled}
          onPhoto={(photo) => onChange((kept) => [...kept, photo].slice(0, MAX_RECEIPT_PHOTOS))}
        />
      )}
      {photos.map((photo, index) => (
        <View key={photo.uri} style={styles.photo}>
          <LocalImage uri={photo.uri} style={styles.thumb} />
          <View style={styles.button}>
            <PrimaryButton
              secondary
              title={`Удалить фото ${index + 1}`}
              disabled={disabled}
              onPress={() => onChange((kept) => kept.filter((other) => other !== photo))}
            />
          </View>
        </View>
      ))}
    </>
  );
}

const styles = StyleSheet.create({
  photo: { flexDirection: "row", alignItems: "center", gap: spacing.md },
  thumb: { width: 88, height: 66, borderRadius: radius.md },
  button: { flex: 1 },
});
