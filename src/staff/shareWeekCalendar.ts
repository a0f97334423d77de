import { tell } from "@/device/dialogs";
import { cacheFile, writeText } from "@/device/files";
import { openShareSheet } from "@/device/share";
import { weekCalendar } from "./weekCalendar";

/** Offers an engineer's visits to the phone's calendar apps. Fails when the file can't be written or shared. */
export async function shareWeekCalendar(visits: Parameters<typeof weekCalendar>[0]): Promise<void> {
  const uri = cacheFile("KALVOR_выезды.ics");
  await writeText(uri, weekCalendar(visits));
  const isOffered = await openShareSheet({
    uri,
    mime: "text/calendar",
    title: "Выезды в календарь",
    kind: "public.calendar-event",
  });
  if (!isOffered) await tell("Файл сохранён", "Открыть его на этом устройстве нельзя");
}
