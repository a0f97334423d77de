import { expect, test } from "vitest";
import type { QueuedAction } from "@/sync/queuedAction";
import type { QueuedPhoto } from "@/sync/uploadQueue";
import { refusedPhotos, refusedSteps } from "./refusedRules";

test("a refused report stays readable when its request is somebody else's by now", () => {
  const step = { id: "s", requestId: "r1", requestNumber: "KV-1", code: "COMPLETE", error: "Не ваша" };
  const body = { engineerReport: "Заменил насос", engineerHours: 2, equipmentHoursAtWork: null };
  const [refused] = refusedSteps(
    [{ ...step, body } as unknown as QueuedAction],
    [{ id: "r2", number: "KV-2" }],
  );
  expect(refused?.isListed).toBe(false);
  expect(refused?.lines.map((line) => (line && typeof line === "object" ? line.text : line))).toEqual([
    "KV-1 · «Завершить работы»",
    "Не ваша",
    "Заменил насос",
    "Часы работы: 2 · Моточасы: —",
  ]);
});

test("photos of a request that were refused for one reason stand together", () => {
  const photo = (id: string, requestId: string, error: string, requestNumber?: string) =>
    ({ id, requestId, error, requestNumber }) as QueuedPhoto;
  const photos = [
    photo("1", "r1", "много", "KV-1"),
    photo("2", "r2", "много"),
    photo("3", "r1", "много", "KV-1"),
  ];
  const groups = refusedPhotos(
    [...photos, photo("4", "r1", "велико", "KV-1")],
    [{ id: "r2", number: "KV-2" }],
  );
  expect(groups.map(({ photos, lines }) => [photos.length, lines[0]])).toEqual([
    [2, { text: "KV-1 · 2 снимка", tone: "crit" }],
    [1, { text: "KV-2 · 1 снимок", tone: "crit" }],
    [1, { text: "KV-1 · 1 снимок", tone: "crit" }],
  ]);
});
