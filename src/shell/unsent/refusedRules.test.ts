/*
 * Checks what a user can still read of refused work. Steps must show their whole content even when
 * the request is no longer in his list, and photos must be grouped by request and reason. The
 * steps are cast from partial objects, which also lets the table feed in malformed bodies.
 */
import { expect, test } from "vitest";
import { QUEUED_LABELS, type QueuedAction } from "@/sync/queuedAction";
import type { QueuedPhoto } from "@/sync/uploadQueue";
import { refusedPhotos, refusedSteps } from "./refusedRules";

const parts = [{ name: "Фильтр", article: "207-60", quantity: 2, unit: "шт" }];
const signature = { agree: true, signerName: "Лобанов", signerPosition: "механик", path: "M1 1" };
const work = { kind: "WORK", name: "Замена рукава", hours: 2, rate: 2500 };

// Each row gives a step's code, its body and the lines expected after the heading and the error.
// For example, 2 hours at a rate of 2500 read "2 ч × 2 500 ₽". In the malformed rows nothing may
// throw: the null line and the one without hours and rate drop out, and the complete one stays.
test.each<[QueuedAction["code"], object | undefined, string[]]>([
  [
    "COMPLETE",
    { engineerReport: "Заменил насос", engineerHours: 2, equipmentHoursAtWork: null, parts },
    ["Заменил насос", "Часы работы: 2 · Моточасы: —", "Фильтр · 207-60 — 2 шт"],
  ],
  [
    "ADDITION",
    { reason: "Течёт рукав", lines: [work, { ...parts[0], kind: "PART", price: null }], signature },
    [
      "Течёт рукав",
      "— Замена рукава · 2 ч × 2 500 ₽",
      "— Фильтр · 2 шт",
      "Согласовано — подписал Лобанов, механик",
    ],
  ],
  [
    "ADDITION_SIGN",
    { additionId: "a1", ...signature, agree: false, reason: "Дорого" },
    ["Заказчик отказался: Дорого — подписал Лобанов, механик · 6 100 ₽"],
  ],
  ["PART_NEED", { lines: parts, comment: "Течёт по штоку" }, ["Фильтр · 207-60 — 2 шт", "Течёт по штоку"]],
  ["WARRANTY_MARK", { description: "Трещина корпуса", rowIds: [] }, ["Трещина корпуса"]],
  // As an earlier version may have kept them.
  [
    "ADDITION",
    { reason: null, lines: [null, { kind: "WORK", name: "Замена" }, work], signature: "да" },
    ["— Замена рукава · 2 ч × 2 500 ₽"],
  ],
  ["PART_NEED", { lines: "Фильтр", comment: 5 }, []],
  ["ADDITION_SIGN", undefined, ["6 100 ₽"]],
])("a refused %s can be read when its request is somebody else's by now", (code, body, content) => {
  const step = { id: "s", requestId: "r1", requestNumber: "KV-1", code, error: "Не ваша", signedTotal: 6100 };
  // The list holds only r2 while the step belongs to r1, which makes the request somebody else's.
  // Every step carries signedTotal, yet only the ADDITION_SIGN rows expect 6 100 ₽.
  const [refused] = refusedSteps([{ ...step, body } as QueuedAction], [{ id: "r2", number: "KV-2" }]);
  expect(refused?.isListed).toBe(false);
  const lines = refused?.lines.map((line) => (line && typeof line === "object" ? line.text : line)) ?? [];
  // Non-breaking spaces become plain ones, so the expected texts can be typed normally.
  const plain = lines.map((line) => String(line).replace(/\u00A0/g, " "));
  expect(plain).toEqual([`KV-1 · «${QUEUED_LABELS[code]}»`, "Не ваша", ...content]);
});

test("photos of a request that were refused for one reason stand together", () => {
  const photo = (id: string, requestId: string, error: string, requestNumber?: string) =>
    ({ id, requestId, error, requestNumber }) as QueuedPhoto;
  const photos = [
    photo("1", "r1", "много", "KV-1"),
    photo("2", "r2", "много"),
    photo("3", "r1", "много", "KV-1"),
  ];
  // Photos 1 and 3 share request and reason and form the group of 2; photo 4 has another reason
  // and stands apart. Groups keep the order of their first photo. Photo 2 has no number of its
  // own, so KV-2 comes from the list.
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
