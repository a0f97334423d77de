/*
 * Exports a week twice and checks both the message to the user and the text left in the file.
 */
import { expect, test, vi } from "vitest";
import { tell } from "@/device/dialogs";
import { disk } from "@/device/disk";
import { openShareSheet } from "@/device/share";
import { shareWeekCalendar } from "./shareWeekCalendar";

vi.mock("@/device/dialogs", () => ({ tell: vi.fn() }));
// With the share sheet replaced, the test decides whether the phone can share.
vi.mock("@/device/share", () => ({ openShareSheet: vi.fn() }));

const visit = (number: string) => ({
  id: number,
  number,
  title: "ТО-500",
  status: "ASSIGNED" as const,
  plannedAt: "2026-10-20T07:30:00Z",
  site: { name: "Карьер" },
  equipment: { inventoryNumber: "Э-14", model: "ЭГ-380" },
});

test("each export replaces the file; a phone that can't share says where it ended", async () => {
  // The first export is offered, the second isn't.
  vi.mocked(openShareSheet).mockResolvedValueOnce(true).mockResolvedValueOnce(false);
  await shareWeekCalendar([visit("KV-1"), visit("KV-2")]);
  expect(tell).not.toHaveBeenCalled();
  await shareWeekCalendar([visit("KV-3")]);
  expect(tell).toHaveBeenCalledWith("Файл сохранён", "Открыть его на этом устройстве нельзя");

  // The second call holds the address of the file written last.
  const { uri } = vi.mocked(openShareSheet).mock.calls[1]![0];
  const text = await disk.readText(uri);
  expect(text).toContain("SUMMARY:KV-3 · ТО-500");
  // A visit of the first export would remain if the text were appended.
  expect(text).not.toContain("KV-1");
});
