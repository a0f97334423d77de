/*
 * Checks the wording of the pass notice in its various states, and which day a visit is asked for.
 * Days are cut from instants in the display time zone, so the notice cases set that zone
 * themselves.
 */
import { afterEach, expect, test } from "vitest";
import { setDisplayTimeZone } from "@/model/time/timeZones";
import { passNotice, visitDay } from "./passNotice";

// The zone outlives a single test, so it is put back after each.
afterEach(() => setDisplayTimeZone());

const request = {
  status: "ASSIGNED",
  // 01:30 on 20 March in Novosibirsk.
  plannedAt: "2026-03-19T18:30:00Z",
  site: { id: "", name: "", address: null, pass: { leadDays: 3, contact: null } },
  passIssuedAt: null,
  passReceived: null,
} as const;
const pass = { number: "7", validUntil: "2026-04-01", requestNumber: "KV-1" };

// The first case shows that the local day counts: 20 March less 3 days is 17.03, while the UTC
// date, the 19th, would give 16.03.
test.each([
  [{}, true, "Подать до 17.03 — за 3 дня до выезда."],
  [
    { plannedAt: null, site: { ...request.site, pass: { leadDays: 1, contact: null } } },
    true,
    "Подавать за 1 день до выезда — укажите плановый срок.",
  ],
  [{ passIssuedAt: "2026-03-10T05:00:00Z" }, true, "Заявка на пропуск выгружена 10.03.2026, 12:00."],
  [{}, false, "Охрана пускает по пропуску — возьмите паспорт. Данные для пропуска — в «Профиле»."],
  [{ passReceived: pass }, false, "Пропуск № 7 до 01.04.2026 (по заявке KV-1) — возьмите паспорт."],
  [{ status: "COMPLETED_BY_ENGINEER" }, true, undefined],
  [{ site: { ...request.site, pass: null } }, true, undefined],
] as const)("the notice of a pass %#", (change, mayApply, text) => {
  setDisplayTimeZone("Asia/Novosibirsk");
  expect(passNotice({ ...request, ...change }, mayApply)?.text).toBe(text);
});

// The 27th is ahead and kept; the 1st has passed and null has no day, so both become the 20th.
test("a visit is asked for on the planned day, or today", () => {
  const now = "2026-03-20T10:00:00Z";
  expect(
    ["2026-03-27T10:00:00Z", "2026-03-01T10:00:00Z", null].map((planned) => visitDay(planned, now)),
  ).toEqual(["2026-03-27", "2026-03-20", "2026-03-20"]);
});
