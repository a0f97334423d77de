/*
 * Checks the chain from words to similar repairs: how text becomes keywords, how names are
 * compared, how candidates are picked and ranked, and how a machine's failures are grouped. The
 * ranking tests share one target and a helper whose candidates match it in manufacturer, model and
 * kind but carry no other signal, so a test adds just the signals it is about.
 */
import { expect, test } from "vitest";
import { parseKeywords } from "./keywords";
import { type FailureEntry, repeatedFailures } from "./repeatedFailures";
import { rankSimilar, type SimilarCandidate, sameFailedUnit, sameModel } from "./similarRepairs";

// The key is the stem of the group's word, not of the word in the text, so three names of the
// engine leave one entry. "Замена" and "работает" fall out by the stems of stop words; "12" is too
// short even for a number, while "e12" just fits.
test.each([
  ["Двигатель не заводится, течёт РВД", "двигат→двигатель запуск→запуск течь→течь рукав→рукав"],
  ["Замена масла ТО-2", "масла→масла то-2→то-2"],
  ["мотор, двс и двигателя", "двигат→двигатель"],
  ["КПП 12 e12 надо работает", "коробк→коробка e12→e12"],
])("the keywords of %j", (text, found) => {
  expect([...parseKeywords(text)].map(([key, word]) => `${key}→${word}`).join(" ")).toBe(found);
});

test("names are compared without their signs", () => {
  expect([sameFailedUnit("ТНВД", "тнвд "), sameFailedUnit(null, "")]).toEqual([true, false]);
  const model = (name: string | null, manufacturer: string | null = null) => ({ manufacturer, model: name });
  expect(sameModel(model("PC200"), model("pc-200"))).toBe(true);
  // Equal manufacturers are not enough: a missing model equals nothing.
  expect(sameModel(model(null, "Горан"), model(null, "Горан"))).toBe(false);
});

const target: SimilarCandidate = {
  id: "target",
  equipmentId: "e1",
  manufacturer: "Горан",
  model: "СГ-45",
  kind: "Самосвал",
  title: "Перегрев мотора",
  description: "",
  failedUnit: "Радиатор",
  diagnosticSymptom: null,
  diagnosticCode: "E 12",
  equipmentHours: 1000,
  engineerReport: null,
  doneAt: "2026-01-01T00:00:00Z",
};
/**
 * Its own machine id keeps a candidate from passing as the same machine.
 */
const other = (id: string, change: Partial<SimilarCandidate>): SimilarCandidate => ({
  ...target,
  id,
  equipmentId: id,
  title: "",
  failedUnit: null,
  diagnosticCode: null,
  equipmentHours: null,
  ...change,
});
const found = (...candidates: SimilarCandidate[]) =>
  rankSimilar(target, candidates).map(({ candidate, matched }) => `${candidate.id} ${matched.join()}`);

test("a code alone makes repairs of one model similar, a kind alone takes two signals", () => {
  const ofKind = { model: "СГ-90", title: "Перегрев" };
  // The code is listed as the target writes it.
  expect(found(other("code", { diagnosticCode: "e12" }))).toEqual(["code E 12"]);
  expect(found(other("kind", ofKind))).toEqual([]);
  // The unit counts both as a unit and as a word, so with "перегрев" there are three signals.
  expect(found(other("kind", { ...ofKind, failedUnit: "радиатор" }))).toEqual(["kind перегрев,радиатор"]);
  // For the same model one word is enough, even if it stands only in the engineer's report.
  expect(found(other("report", { engineerReport: "Перегрев устранён" }))).toEqual(["report перегрев"]);
});

test("a repair of the same model puts all others away; the best comes first", () => {
  const kind = other("kind", { model: "СГ-90", title: "Перегрев мотора", failedUnit: "Радиатор" });
  const model = other("model", { title: "Перегрев" });
  const machine = other("machine", { equipmentId: "e1", title: "Перегрев" });
  // The candidate of the same kind would score 6, against 3 for the machine and 1 for the model,
  // yet it is left out.
  expect(found(kind, model, machine)).toEqual(["machine перегрев", "model перегрев"]);
});

test("a machine's failures belong together when each is like another", () => {
  const failure = (id: string, change: Partial<FailureEntry>): FailureEntry => ({
    id,
    equipmentId: "e1",
    machine: "СГ-45",
    title: id,
    description: "",
    failedUnit: null,
    at: `2026-01-0${id}T00:00:00Z`,
    ...change,
  });
  // The first and second share a unit, the second and third two words; the first and third share
  // nothing and meet through the second.
  const entries = [
    failure("1", { failedUnit: "Насос" }),
    failure("2", { failedUnit: "насос", description: "течь гидравлики" }),
    failure("3", { description: "гидравлика, течь" }),
  ];
  expect(repeatedFailures(entries)).toEqual([
    { equipmentId: "e1", machine: "СГ-45", title: "3", requestIds: ["3", "2", "1"], count: 3 },
  ]);
  expect(repeatedFailures(entries.slice(1))).toEqual([]);
});
