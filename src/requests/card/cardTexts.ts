import { formatRub } from "@/model/money/roubles";
import type { PartsWait } from "@/model/parts/partsWait";
import type { RequestDetail, RequestPart } from "@/model/requests/requestDetail";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { CardView } from "./cardView";

/** The planned repair and the delivery that comes after it. */
export function lateDeliveryText({ expectedBy, repairRisk }: PartsWait): string {
  const days = [repairRisk?.plannedOn, expectedBy].filter(Boolean).join(" → ");
  return dots(days, repairRisk?.parts.join(", "));
}

/** What the dispatcher has to add before somebody can drive to the site. */
export function siteGap({ request, assign }: Pick<CardView, "request" | "assign">): string | null {
  const { site, contactPhone, source, awaitingPrepayment } = request;
  if (assign || (source && awaitingPrepayment)) return null;
  if (!site.address && !contactPhone) return "Адрес и телефон на объекте не указаны — уточните у диспетчера";
  if (!site.address) return "Адрес объекта не указан — уточните у диспетчера";
  return contactPhone ? null : "Телефон на объекте не указан — уточните у диспетчера";
}

/** Where a part waits that nobody has collected yet. */
export function pickupNote({ source, warehouseName, issuedAt }: RequestPart): string | null {
  return source === "STOCK" && warehouseName && !issuedAt ? `Заберите со склада «${warehouseName}»` : null;
}

export const partAmount = ({ quantity, unit }: RequestPart) => `${formatNumber(quantity)} ${unit}`;

/** 2,5 ч */
export const plannedHoursText = (hours: number) => `${String(hours).replace(".", ",")} ч`;

/** What a contractor outside the platform has charged. */
export const externalPriceText = ({ externalPrice }: Pick<RequestDetail, "externalPrice">) =>
  externalPrice == null ? null : `По акту: ${formatRub(externalPrice)}`;

type ActView = Pick<CardView, "request" | "owner" | "assign">;

/** Who answers for the request sends its act on; the others read it. */
export function actButtonTitle({ request, owner, assign }: ActView): string {
  if (!owner && !assign) return "Открыть акт";
  return request.client ? "Отправить акт клиенту" : "Отправить акт";
}

export function actCaption({ request: { act, client }, owner, assign }: ActView): string | null {
  if (!act || !(owner || assign)) return null;
  const phone = client?.phone ? `; телефон клиента ${client.phone}` : "";
  return `Акт ${act.number}, PDF — откроется «Поделиться»: мессенджер, почта${phone}`;
}
