/*
 * Writes the letter about a claim as plain text and packs it into a mailto address. claimMail
 * returns the subject and body unencoded; mailAddress encodes both, so text must not be encoded
 * before it gets there.
 */
import { formatIsoDate } from "@/model/time/days";
import { CLAIM_DEMAND_LABELS } from "@/model/warranty/claimCodes";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";

type Claim = Pick<ManufacturerClaim, "number" | "fields" | "ownerName" | "demand">;

interface Video {
  name: string;
  url: string;
  /** YYYY-MM-DD */
  until: string;
}

/** The letter to a maker outside the platform; the user attaches the claim's files to it. */
export function claimMail(
  { number, fields, ownerName, demand }: Claim,
  link?: string | null,
  videos: readonly Video[] = [],
): { subject: string; body: string } {
  const { equipment, engineHours, failedUnit, failedPartNumber, failedPartBatch } = fields;
  const machine = `${equipment.manufacturer} ${equipment.model}`;
  // Hours use ?? so that 0 is printed as 0, while the texts use || so that an empty string also
  // falls back.
  const lines = [
    "Здравствуйте.",
    "",
    `Направляем рекламацию ${number} от ${ownerName}.`,
    `Машина: ${machine}, зав. № ${equipment.serialNumber || "—"}, ${engineHours ?? "—"} мото·ч.`,
    `Отказавший узел: ${failedUnit || "—"}, деталь № ${failedPartNumber || "уточните"}, партия ${failedPartBatch || "уточните"}.`,
    `Требование: ${CLAIM_DEMAND_LABELS[demand].toLowerCase()}.`,
    "",
    "Рекламационный акт (PDF) и данные (Excel) — во вложении. Просим ответить в течение 5 рабочих дней.",
  ];
  // The date in the heading comes from the first video, so the videos passed in have to share one
  // until.
  if (videos[0]) {
    lines.push("", `Видео отказа (ссылки действуют до ${formatIsoDate(videos[0].until)}):`);
    lines.push(...videos.map(({ name, url }) => `— ${name}: ${url}`));
  }
  if (link) lines.push("", `Ответить можно и в КАЛВОР — рекламация, фото и переписка в одном месте: ${link}`);
  return { subject: `Рекламация ${number}: ${machine}, ${failedUnit || "отказ"}`, body: lines.join("\n") };
}

/** Opens the letter in the phone's mail app. */
export function mailAddress(email: string | null, { subject, body }: { subject: string; body: string }) {
  // Encoding keeps an & or a line break in the text from cutting the address short; a line break
  // becomes %0A. Without an email the recipient stays blank.
  return `mailto:${email ?? ""}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}
