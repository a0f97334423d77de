import type { Instant } from "@/model/time/timeZones";

const HOUR = 3_600_000;

/** How long something has been waiting, rounded down: "меньше часа", "47 ч", "2 сут". */
export function waitText(from: Instant, to: Instant): string {
  const hours = (new Date(to).getTime() - new Date(from).getTime()) / HOUR;
  if (hours < 1) return "меньше часа";
  return hours < 48 ? `${Math.floor(hours)} ч` : `${Math.floor(hours / 24)} сут`;
}
