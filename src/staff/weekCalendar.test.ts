/*
 * Pins down which requests count as visits of the coming week and the exact text of the calendar
 * file made from them. The fixed `now` keeps both the window and the stamp in the file constant.
 * The last two tests go through buildIcs, so they also hold its escaping, line ends and folding.
 */
import { expect, test } from "vitest";
import { buildIcs } from "./calendarFile";
import { requestEvent, type Visit, weekCalendar, weekVisits } from "./weekCalendar";

const now = new Date("2026-10-20T07:30:00Z");

function visit(id: string, plannedAt: string | null, changes: Partial<Visit> = {}): Visit {
  return {
    id,
    number: `№${id}`,
    title: "ТО",
    status: "ASSIGNED",
    plannedAt,
    site: { name: "Карьер" },
    equipment: { inventoryNumber: "7", model: "X200" },
    ...changes,
  };
}

test("the week begins now and ends before the same time in seven days", () => {
  // The window includes its start and excludes its end: 07:30:00 today is in, the same time seven
  // days later is out, and one second before that is in. "last" goes in first and comes out
  // second, which shows the sorting.
  const visits = weekVisits(
    [
      visit("last", "2026-10-27T07:29:59Z"),
      visit("next week", "2026-10-27T07:30:00Z"),
      visit("now", "2026-10-20T07:30:00Z"),
      visit("past", "2026-10-20T07:29:59Z"),
      visit("unplanned", null),
      visit("done", "2026-10-21T07:30:00Z", { status: "COMPLETED_BY_ENGINEER" }),
    ],
    now,
  );
  expect(visits.map(({ id }) => id)).toEqual(["now", "last"]);
});

test("the calendar file", () => {
  // Contains each kind of character that the file has to escape: semicolon, comma, backslash and
  // line break.
  const title = "Течь; замена, насос \\ РВД\nсрочно";
  const text = weekCalendar(weekVisits([visit("1", "2026-10-20T07:30:00.000Z", { title })], now), now);
  // Folding is undone before the comparison by removing each line break that a space follows. The
  // empty string at the end comes from the final line break.
  expect(text.replaceAll("\r\n ", "").split("\r\n")).toEqual([
    "BEGIN:VCALENDAR",
    "VERSION:2.0",
    "PRODID:-//KALVOR//Выезды//RU",
    "CALSCALE:GREGORIAN",
    "METHOD:PUBLISH",
    "BEGIN:VEVENT",
    "UID:request-1@kalvor.example.com",
    "DTSTAMP:20261020T073000Z",
    "DTSTART:20261020T073000Z",
    "DTEND:20261020T093000Z",
    "SUMMARY:№1 · Течь\\; замена\\, насос \\\\ РВД\\nсрочно",
    "LOCATION:Карьер",
    "DESCRIPTION:7 · X200\\nЗаявка №1 в КАЛВОР",
    "BEGIN:VALARM",
    "ACTION:DISPLAY",
    "DESCRIPTION:№1 · Течь\\; замена\\, насос \\\\ РВД\\nсрочно",
    "TRIGGER:-PT60M",
    "END:VALARM",
    "END:VEVENT",
    "END:VCALENDAR",
    "",
  ]);
});

test("a long line is folded at 74 octets, between characters", () => {
  const event = requestEvent({ ...visit("1", null), plannedAt: "2026-10-20T07:30:00Z" }, "");
  const text = buildIcs([{ ...event, title: "ж".repeat(80) }], now);
  // Each "ж" takes two octets. "SUMMARY:" takes 8, so 33 letters fill the first line to exactly
  // 74. The next line spends one octet on its space, and 36 letters make 73, as another would make
  // 75. The remaining 11 complete the 80.
  expect(text).toContain(
    `\r\nSUMMARY:${"ж".repeat(33)}\r\n ${"ж".repeat(36)}\r\n ${"ж".repeat(11)}\r\nLOCATION:Карьер\r\n`,
  );
});
