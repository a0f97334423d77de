import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import type { ClaimInfoItem } from "@/model/warranty/claimCodes";
import type { ClaimShipment, ManufacturerClaim } from "@/model/warranty/claimRecords";
import { warrantyVisitSerialKey } from "@/model/warranty/machineKeys";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";

/** What became of the recipient's last question to the claim's owner. */
export function questionLine({ status, events }: Pick<ManufacturerClaim, "status" | "events">): Line {
  const last = events.findLast(({ kind }) => kind === "INFO_REQUESTED" || kind === "INFO_PROVIDED");
  if (status === "INFO_REQUESTED") return last?.text;
  return (
    status === "SENT" &&
    last?.kind === "INFO_PROVIDED" &&
    "Данные получены. Следующий шаг за вашей организацией."
  );
}

/** The lines of a commercial repair are asked about one by one, where they are decided. */
export const mayAskForData = ({
  status,
  commercialWork,
}: Pick<ManufacturerClaim, "status" | "commercialWork">) => status === "SENT" && !commercialWork;

export function infoRequest(requestedItems: readonly ClaimInfoItem[], text: string) {
  if (requestedItems.length === 0 && tooShort(text, 10)) return null;
  return { decision: "INFO_REQUESTED", requestedItems, text } as const;
}
export type InfoRequest = NonNullable<ReturnType<typeof infoRequest>>;

/** Where the part is that the recipient has asked for, or that was sent to him. */
export function unitRows(shipment: ClaimShipment | null): { label: string; value: string }[] {
  if (!shipment) return [{ label: "Статус", value: "Ждём отправку" }];
  const { receivedAt, removedUnit, shippedAt, carrier, trackNumber, waybill } = shipment;
  return [
    { label: "Статус", value: receivedAt ? `Получена ${formatDate(receivedAt)}` : "В пути" },
    ...(removedUnit
      ? [
          {
            label: "Снятый узел",
            value: [removedUnit.name, removedUnit.serial].filter(Boolean).join(" · № "),
          },
        ]
      : []),
    { label: "Отправка", value: dots(formatDate(shippedAt), carrier, trackNumber, waybill) },
  ];
}

type RemovedUnit = ClaimShipment["removedUnit"];

/** The number on the unit is not the one that was sent. Of a unit sent without a number nobody can tell. */
export function isOtherSerial(unit: RemovedUnit, typed: string): boolean {
  const sent = warrantyVisitSerialKey(unit?.serial);
  return sent !== "" && sent !== warrantyVisitSerialKey(typed);
}

/** What is written down when the part arrives; a removed unit is looked at as well. */
export function receiptOf(
  unit: RemovedUnit,
  { serial, condition, note }: Typed<"serial" | "condition" | "note">,
) {
  if (!unit) return { note };
  if (!condition.trim() || (isOtherSerial(unit, serial) && !note.trim())) return null;
  return { serial, condition, note };
}
export type Receipt = NonNullable<ReturnType<typeof receiptOf>>;

/** The claim shows this receipt, and not a colleague's. */
export function hasReceipt({ shipment }: Pick<ManufacturerClaim, "shipment">, receipt: Receipt): boolean {
  const isSaid = (kept: string | null | undefined, typed: string) => (kept ?? "") === typed.trim();
  return (
    !!shipment?.receivedAt &&
    isSaid(shipment.receivedNote, receipt.note) &&
    (receipt.condition === undefined ||
      (isSaid(shipment.inspection?.condition, receipt.condition) &&
        isSaid(shipment.inspection?.serial, receipt.serial)))
  );
}
