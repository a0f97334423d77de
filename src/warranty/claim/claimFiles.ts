/*
 * Builds the path, file name and messages for a claim's documents and leaves the fetching and
 * opening to `shareDocument`. One function serves the claim itself as PDF or Excel, the other a
 * paper attached to an event.
 */
import { at } from "@/core/at";
import { shareDocument } from "@/media/documents";

// A claim's papers, handed to the phone's other apps.

const FILES = {
  pdf: { extension: "pdf", mime: "application/pdf" },
  excel: {
    extension: "xlsx",
    mime: "application/vnd.openxmlformats-officedocument.spreadsheetml.sheet",
  },
};

/**
 * `kind` is both the key into `FILES` and the last part of the server path, so renaming a key
 * changes the address. Claim 12 as "excel" becomes Рекламация_12.xlsx.
 */
export function shareClaimFile(claimId: string, number: string, kind: keyof typeof FILES): Promise<void> {
  const { extension, mime } = FILES[kind];
  return shareDocument({
    path: `/api/v1${at("manufacturer-claims", claimId, kind)}`,
    name: `Рекламация_${number}.${extension}`,
    mime,
    title: `Рекламация ${number}`,
    refused: () => ["Файл недоступен", "Не удалось сформировать документ — повторите позже"],
    unopened: ["Файл сохранён", "Документ загружен, но открыть его на этом устройстве нельзя"],
    failed: "Не удалось загрузить документ. Проверьте связь и повторите",
  });
}

/** A paper from the claim's history, for who filed it or (`incoming`) for who got it. */
export function shareClaimAttachment(
  claimId: string,
  eventId: string,
  { name, mime }: { name: string; mime: string },
  incoming: boolean,
): Promise<void> {
  const claims = incoming ? "incoming-claims" : "manufacturer-claims";
  // The event's id goes before the name to keep equal names apart: "a.pdf" of events 1 and 2
  // becomes "1-a.pdf" and "2-a.pdf". The title shows the bare name.
  return shareDocument({
    path: `/api/v1${at(claims, claimId, "events", eventId, "document")}`,
    name: `${eventId}-${name}`,
    mime,
    title: name,
    refused: () => ["Файл недоступен", "Обновите рекламацию и попробуйте снова"],
    unopened: ["Файл загружен", "На устройстве нет приложения для открытия файла"],
    failed: ["Файл не загружен", "Проверьте связь и попробуйте снова"],
  });
}
