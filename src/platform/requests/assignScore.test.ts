/*
 * Pins down how engineers are scored, explained and ordered for a request, and which expired
 * credentials are named. The tests lay a few changed facts over a neutral engineer and a fixed
 * context, so a row shows just what moves its score. Ranking is checked through the order of user
 * ids, and the credential test passes its own clock to fix the day.
 */
import { expect, test } from "vitest";
import {
  type AssignCandidateFacts,
  type AssignContext,
  credentialWarnings,
  rankAssignSuggestions,
  scoreAssignCandidate,
} from "./assignScore";

/**
 * Scores 0 as it stands, with "Открытых заявок нет" as its one reason. Changing a default here
 * shifts the expected results of the rows that don't override it.
 */
const nobody: AssignCandidateFacts = {
  userId: "e",
  fullName: "Орлов Игорь",
  attested: false,
  brandInProfile: false,
  machineVisits: 0,
  lastVisitOn: null,
  onObject: false,
  dayHours: null,
  sameDay: 0,
  openNow: 0,
  absence: null,
  warnings: [],
  closedOnBrand: 0,
  closedTotal: 0,
  experienceYears: null,
};
/**
 * The planned day equals today, so the texts begin with "Сегодня"; a row that overrides the day
 * gets "На 06.03" instead.
 */
const today: AssignContext = { brand: "Kobelco", day: "2026-03-05", today: "2026-03-05", hours: 3 };
const day = (busy: number, capacity = 8, estimated = false) => ({ dayHours: { busy, capacity, estimated } });

// The first row adds 30 + 20 + 3 × 15 = 95, though its text still says five visits. In the second,
// 1.25 busy hours weigh −2.5, which Math.round turns into −2. The row with 10 busy hours of 8 gets
// −20 − 30, and its free hours stop at 0. On the day off, −3.5 becomes −3 before the −30, and the
// 9 wanted hours go unmentioned.
test.each<[string, Partial<AssignCandidateFacts>, Partial<AssignContext>, number, string[]]>([
  [
    "knows the machine, five visits counting as three",
    { attested: true, brandInProfile: true, machineVisits: 5, lastVisitOn: "2026-02-01", ...day(0) },
    {},
    95,
    [
      "Аттестован Kobelco",
      "Марка Kobelco в профиле",
      "Был на этой машине 5 раз, последний — 01.02",
      "Сегодня свободно 8 из 8 ч",
      "Открытых заявок нет",
    ],
  ],
  [
    "is at work elsewhere, the half point rounded up",
    { machineVisits: 2, onObject: true, openNow: 3, ...day(1.25, 8, true) },
    { day: "2026-03-06" },
    30 - 10 - 2 - 15,
    [
      "Был на этой машине 2 раза",
      "Сейчас на объекте другой заявки",
      "На 06.03 свободно ≈6,75 из 8 ч",
      "В работе 3 заявки",
    ],
  ],
  [
    "has no room, though never less than none",
    day(10),
    {},
    -50,
    ["Сегодня свободно 0 из 8 ч — заявка на 3 ч не помещается", "Открытых заявок нет"],
  ],
  ["has a day off", day(1.75, 0), { hours: 9 }, -33, ["Сегодня выходной", "Открытых заявок нет"]],
  ["has requests without hours", { sameDay: 2 }, {}, -20, ["Сегодня 2 заявки", "Открытых заявок нет"]],
  [
    "has hours, which outweigh counted requests",
    { sameDay: 2, ...day(0) },
    {},
    0,
    ["Сегодня свободно 8 из 8 ч", "Открытых заявок нет"],
  ],
])("an engineer who %s", (_who, facts, context, score, reasons) => {
  expect(scoreAssignCandidate({ ...nobody, ...facts }, { ...today, ...context })).toMatchObject({
    score,
    reasons,
  });
});

test("the absent come last, with the absence before everything else about them", () => {
  // "away" and "best" both score 30, so it is the absence alone that puts "away" last. The other
  // two tie on score and open requests and fall back to the name.
  const ranked = rankAssignSuggestions(
    [
      {
        ...nobody,
        userId: "away",
        attested: true,
        warnings: ["Допуск истёк"],
        absence: { kind: "SICK", startsOn: "2026-03-01", endsOn: "2026-03-09" },
      },
      { ...nobody, userId: "ya", fullName: "Яшин" },
      { ...nobody, userId: "yo", fullName: "Ёлкин" },
      { ...nobody, userId: "best", attested: true },
    ],
    today,
  );
  expect(ranked.map(({ userId }) => userId)).toEqual(["best", "yo", "ya", "away"]);
  expect(ranked[3]).toMatchObject({
    reasons: ["На больничном до 09.03", "Аттестован Kobelco", "Открытых заявок нет"],
    warnings: ["На больничном до 09.03", "Допуск истёк"],
    absence: { kind: "SICK", endsOn: "2026-03-09", label: "На больничном до 09.03" },
  });
});

test("expired permits and attestations are named, by the Moscow day", () => {
  const held = {
    kind: "PERMIT",
    status: "SELF",
    validUntil: "2026-03-04",
    title: "Высота",
    brand: null,
  } as const;
  // The clock reads 21:30 UTC on 4 March, which is 00:30 on 5 March in Moscow. A permit valid
  // until the 4th has therefore run out, while one valid until the 5th still holds.
  const warnings = credentialWarnings(
    [
      held,
      { ...held, validUntil: "2026-03-05" },
      { ...held, validUntil: null },
      { ...held, status: "REJECTED" },
      { ...held, kind: "OEM_CERTIFIED", title: null, brand: "Kobelco" },
      { ...held, kind: "DEALER" },
    ],
    new Date("2026-03-04T21:30:00Z"),
  );
  expect(warnings).toEqual(["Допуск «Высота» истёк 04.03.2026", "Аттестация Kobelco истекла 04.03.2026"]);
});
