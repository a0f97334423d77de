/*
 * Records or updates the shipment of a failed part or a replaced unit, with its day, carrier,
 * numbers and photos. The form starts from the shipment that the claim has, or from today's date.
 * The limit on photos counts those already stored, the unit's nameplate and the new ones; once it
 * is exceeded no body is built. Sending is always multipart, and for a unit it carries the unit's
 * place and a version of the request.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { hasKept } from "@/core/taken";
import { PickedPhotos } from "@/media/PickedPhotos";
import type { PickedPhoto } from "@/media/takePhoto";
import { todayIso } from "@/model/staff/credentials";
import { dots } from "@/model/text/texts";
import { requestDetail } from "@/requests/queries";
import { unitsIn } from "@/requests/replaced/unitQueries";
import { FormField } from "@/ui/FormField";
import { Refusal } from "@/ui/Refusal";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { StepDay } from "./StepDay";
import { StepForm } from "./StepForm";
import { photosLeft, type ShipmentFields, shipmentFields, shipmentTexts } from "./shipmentRules";
import { type StepProps, useClaimStep } from "./useClaimStep";

/** The failed part, or a unit that the repair has replaced, goes to the maker. */
export function ShipStep(props: StepProps) {
  const { requestId, claim, unit } = props;
  // As it was: the photos that go out would count twice while the screen is still there.
  const [shipment] = useState(claim.shipment);
  const { text } = useTheme();
  const form = useForm(shipmentTexts(claim.shipment, todayIso()));
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  const withVersion = useFormVersion(requestDetail(requestId), unitsIn);
  // Can be negative: with a limit of five, five stored photos and a nameplate give -1. Zero only
  // hides the picker, and the other fields can still be saved.
  const left = photosLeft(shipment, unit);
  const ship = useClaimStep<ShipmentFields>(props, {
    // The version that `withVersion` hands over goes first; the one from the route's parameters
    // serves when it is null or undefined. A part without a unit sends neither version nor index.
    send: (fields) =>
      withVersion(async (version) =>
        api(at("manufacturer-claims", claim.id, "shipment"), {
          form: await formOf(
            { ...fields, ...(unit && { unitIndex: unit.index, unitVersion: version ?? unit.version }) },
            { files: photos.map((photo, index) => photoPart(photo, `box-${index + 1}.jpg`)) },
          ),
        }),
      ),
    // A changed version tells this save from an earlier one with the same values. The sent day has
    // no time, so it is compared as the beginning of the stored value, and the remaining fields
    // are compared by `hasKept`.
    shows: ({ shipment: now }, { shippedAt, ...fields }, before) =>
      !!now &&
      now.version !== before.shipment?.version &&
      now.shippedAt.startsWith(shippedAt) &&
      hasKept(now, fields),
    fields: ["shippedAt", "carrier", "files"],
    files: photos,
    // Relies on the shipment kept from the first render: by now the claim may have one even if
    // this was the first save.
    told: () => (shipment ? "Отправка обновлена" : "Отправка детали записана"),
  });
  // A null body stands for a form that can't be sent, here because of too many photos or a missing
  // day or carrier.
  return (
    <StepForm
      step={props}
      of={form}
      body={(typed) => (left < 0 ? null : shipmentFields(typed))}
      lacks={({ shippedAt, carrier }) => [
        !shippedAt.trim() && "дата отправки",
        !carrier.trim() && "перевозчик",
      ]}
      change={ship}
      save="Сохранить"
    >
      {unit && (
        <Text style={text.body}>
          {dots(unit.label, unit.hasPhoto && "фото шильдика приложено из карточки")}
        </Text>
      )}
      {left < 0 && <Text style={text.caption}>В отправке уже достигнут предел фотографий.</Text>}
      <StepDay of={form} name="shippedAt" label="Дата отправки" example="06.10.2026" />
      <FormField of={form} name="carrier" label="Перевозчик" placeholder="СДЭК, Деловые линии, ПЭК" />
      <FormField of={form} name="waybill" label="Номер накладной" autoCapitalize="characters" />
      <FormField of={form} name="trackNumber" label="Трек-номер" autoCapitalize="characters" />
      {left > 0 && (
        <PickedPhotos photos={photos} onChange={setPhotos} limit={left} label="Фото упаковки и маркировки" />
      )}
      <Refusal of="files" />
    </StepForm>
  );
}
