/*
 * Shows what was noted on a unit's arrival as labelled rows, followed by its photos, and renders
 * nothing until the shipment has an inspection.
 */
import type { ClaimShipment } from "@/model/warranty/claimRecords";
import { Group } from "@/ui/Group";
import { Row } from "@/ui/Row";
import { ClaimPhotos } from "../claim/ClaimPhotos";

interface Props {
  shipment: Pick<ClaimShipment, "inspection" | "receivedNote">;
  /** Where on the server the photos of the shipment lie. */
  photoBase: string;
}

/** What the factory found when the unit arrived. */
export function ClaimShipmentInspection({ shipment: { inspection, receivedNote }, photoBase }: Props) {
  if (!inspection) return null;
  // A mismatch changes only the wording of the first row. An inspection without photoIds still
  // hands ClaimPhotos an array, and an empty serial is shown as "Не указан".
  const { mismatch, serial, condition, photoIds = [] } = inspection;
  return (
    <>
      <Group gap="sm">
        <Row label="Приёмка" value={mismatch ? "Серийный номер требует сверки" : "Осмотр на заводе"} />
        <Row label="Номер при получении" value={serial || "Не указан"} />
        <Row label="Состояние" value={condition} />
        {!!receivedNote && <Row label="Комментарий завода" value={receivedNote} />}
      </Group>
      <ClaimPhotos base={photoBase} photos={photoIds} />
    </>
  );
}
