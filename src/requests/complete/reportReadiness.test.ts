/*
 * Checks what keeps a finished report from being sent. Control steps are tried alone first, both
 * for the problem shown and for the result handed on. Then a complete form is set among different
 * photos and remarks, to tell "now", "afterPhotos" and not ready apart.
 */
import { expect, test } from "vitest";
import { controlKey, type RequestControlStep } from "@/model/requests/controlSteps";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import {
  controlProblems,
  controlResultsOf,
  problemsOf,
  readiness,
  type Surroundings,
} from "./reportReadiness";
import { emptyReport, type TypedReport } from "./typedReport";

const step: RequestControlStep = {
  workTypeId: "w1",
  step: "Давление",
  kind: "BOTH",
  tolerance: { unit: "бар", min: 300, max: 350 },
};
const key = controlKey(step);

const MEASURE = "Давление: укажите замер или причину";
const NO_NUMBER = "Давление: введите число";

// An unreadable number is reported before anything else is looked at. A reason counts from three
// letters after trimming, so " не " with its two is as good as none. Being out of tolerance is no
// problem here: 400,5 lies above 350 and still passes.
test.each([
  ["nothing", {}, MEASURE],
  ["a short reason", { reason: " не " }, MEASURE],
  ["a reason", { reason: "Нет манометра" }, undefined],
  ["a photo alone", { photoId: "p" }, MEASURE],
  ["a measurement alone", { measurement: "320" }, "Давление: выберите фото или укажите причину"],
  ["both, out of tolerance", { photoId: "p", measurement: "400,5" }, undefined],
  ["letters", { photoId: "p", measurement: "много" }, NO_NUMBER],
  ["letters before the repair", { photoId: "p", measurement: "320", measurementBefore: "мало" }, NO_NUMBER],
])("a control step with %s", (_, entry, problem) => {
  expect(controlProblems([step], { [key]: entry })[0]).toBe(problem);
});

test("a reason does not go along once there is nothing left to excuse", () => {
  // With photo and measurement both there nothing is missing, so the reason is left out whatever
  // its length.
  const entry = { reason: "не", photoId: "p", measurement: "320" };
  expect(controlResultsOf([step], { [key]: entry })).toEqual([
    { workTypeId: "w1", step: "Давление", photoId: "p", measurement: "320" },
  ]);
  expect(controlResultsOf([step], { [key]: { reason: "Нет манометра" } })[0]?.reason).toBe("Нет манометра");
});

const done: TypedReport = { ...emptyReport([]), report: "Заменён гидроцилиндр стрелы", hours: "4" };
const sides = ARRIVAL_SIDES.map((kind) => ({ kind }));
/**
 * Carries just the fields that the checks read, hence the cast. Without work types there are no
 * control steps to complain.
 */
const near = (photos: object[], queued: object[], openRemarks: string | null = null) =>
  ({
    request: { type: "REPAIR", photos, equipment: { engineHours: 0 }, workTypes: [] },
    queued,
    openRemarks,
  }) as unknown as Surroundings;

// A photo without a kind counts as one of the works, so [{}] fills that place. Readiness is judged
// as if the queue were empty, which is why even a refused photo gives "afterPhotos" and not null.
test.each([
  ["all photos sent", near([...sides, { kind: "WORK" }], []), "now"],
  ["a photo on the phone", near(sides, [{}]), "afterPhotos"],
  ["a refused photo", near(sides, [{ status: "failed" }]), "afterPhotos"],
  ["no photo of the works", near(sides, []), null],
  ["a side missing", near([{ kind: "WORK" }], [sides[0]!]), null],
  ["remarks to answer", near([...sides, { kind: "WORK" }], [], "Ответьте"), null],
])("a finished form with %s", (_, surroundings, ready) => {
  expect(readiness(done, surroundings)).toBe(ready);
  expect(readiness({ ...done, hours: "" }, surroundings)).toBeNull();
});

test("photos that the server refused are told apart from those on their way", () => {
  // Three photos are queued and two of them failed, which leaves one on its way.
  const queued = ["failed", "waiting", "failed"].map((status) => ({ status }));
  expect(problemsOf(done, near(sides, queued))).toEqual([
    "Один снимок ещё не отправлен — дождитесь загрузки",
    "Фото не приняты сервером: 2. Отправьте снова или удалите",
  ]);
});
