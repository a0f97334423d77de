/*
 * Checks how photoSlots joins sent and queued photos into slots, and what photoCount says at zero,
 * below the limit and at it. The helpers fill in just a few fields and cast the rest away, so code
 * that begins to read another field finds it undefined here.
 */
import { expect, test } from "vitest";
import type { RequestPhoto } from "@/model/requests/requestDetail";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import type { QueuedPhoto } from "@/sync/uploadQueue";
import { photoCount } from "./photoCount";
import { photoSlots } from "./photoSlots";

const arrivedAt = "2026-05-04T09:00:00.000Z";
/**
 * 25 minutes before `arrivedAt`, which is the number expected in the note of the first slot.
 */
const early = "2026-05-04T08:35:00.000Z";
const sent = (id: string, kind: string, takenAt = early) => ({ id, kind, takenAt }) as RequestPhoto;
const waiting = (id: string, kind: string, status = "waiting") => ({ id, kind, status }) as QueuedPhoto;

test("a slot shows the newest photo of its kind, and the first empty one is next", () => {
  const photos = [sent("1", "ARRIVAL_FRONT"), sent("2", "ARRIVAL_FRONT"), sent("3", "ARRIVAL_BACK")];
  // With the one sent photo these make three of the back side, which is full, while two of the
  // front side leave room.
  const queued = [waiting("4", "ARRIVAL_BACK"), waiting("5", "ARRIVAL_BACK")];
  const slots = photoSlots(ARRIVAL_SIDES, photos, queued, arrivedAt);
  expect(
    slots.map(({ sent, queued, isFilled, isNext, isFull }) => [
      (sent ?? queued)?.id,
      isFilled,
      isNext,
      isFull,
    ]),
  ).toEqual([
    ["2", true, false, false],
    [undefined, false, true, false],
    ["5", true, false, true],
    [undefined, false, false, false],
  ]);
  // The back side has an early photo on the server too, but the queued one hides it, so its note
  // is null.
  expect(slots.map((slot) => slot.note)).toEqual(["снято до прибытия, на 25 мин раньше", null, null, null]);
});

test("a refused photo leaves room for its retake", () => {
  const photos = [sent("1", "PART_NEW"), sent("2", "PART_NEW")];
  // The failed photo is the one shown, yet only the two sent ones count towards the limit.
  const [slot] = photoSlots(["PART_NEW"], photos, [waiting("3", "PART_NEW", "failed")]);
  expect([slot?.queued?.id, slot?.isFull]).toEqual(["3", false]);
});

test.each([
  [8, true, "8 из 8 · больше добавить нельзя"],
  [7, true, "7 из 8"],
  [0, false, "0 из 8 · фотографий нет"],
  [0, true, "0 из 8"],
  [8, false, "8 из 8"],
])("%i photos, editable: %s", (count, editable, text) => {
  expect(photoCount(count, 8, editable)).toBe(text);
});
