/*
 * Checks the texts, order and counts that the staff rules make of a user, then the invitation and
 * the body sent for a new user. The cases for existing users start from one shared engineer record
 * and spread their changes over a copy, so no case affects another. The clock is passed in as a
 * fixed moment, which keeps the ages of checks exact. Texts are compared in full where the wording
 * matters, so a changed label in the rules has to be changed here too.
 */
import { describe, expect, it } from "vitest";
import type { StaffUser } from "@/model/staff/userBodies";
import { staffInvitation } from "./invitation";
import {
  accessNotice,
  inStaffOrder,
  outdatedStaff,
  phoneHints,
  staffRows,
  staffSubtitle,
} from "./peopleRules";
import { newUserBody, newUserRoles } from "./userBody";

const NOW = new Date("2026-12-23T12:00:00Z");
/**
 * An active engineer with app 1.0.0 and no notification check yet. Whether his app counts as old
 * depends on the latest version that each case passes.
 */
const user: StaffUser = {
  id: "1",
  email: "orlov@example.com",
  fullName: "Орлов Игорь Викторович",
  phone: "+7 900 555-01-10",
  role: "ENGINEER",
  isActive: true,
  fleetBranchName: null,
  equipmentIds: [],
  workHoursPerDay: 8,
  anonymizedAt: null,
  lastLoginAt: null,
  appVersion: "1.0.0",
  appSeenAt: null,
  notifyCheckedAt: null,
};
const checkedAgo = (minutes: number) => new Date(NOW.getTime() - minutes * 60_000).toISOString();

// Each row holds changes to the engineer, the latest version and the expected line. A blocked user
// gets no word on his app, an unknown latest version calls no app old, and the date of anonymizing
// takes the place of both the block and the phone.
it.each<[Partial<StaffUser>, string | undefined, string]>([
  [{ appVersion: null }, "1.2.0", "Инженер · +7 900 555-01-10 · приложение не установлено"],
  [{ appVersion: null, isActive: false }, "1.2.0", "Инженер · заблокирован · +7 900 555-01-10"],
  [{ role: "ADMIN" }, "1.2.0", "Администратор · +7 900 555-01-10 · приложение 1.0.0 — устарело"],
  [{}, undefined, "Инженер · +7 900 555-01-10"],
  [{ anonymizedAt: "2026-03-05T10:00:00Z", isActive: false }, "1.2.0", "Инженер · обезличен 05.03.2026"],
])("in the list %o with the latest app %s: %s", (change, latest, text) => {
  expect(staffSubtitle({ ...user, ...change }, latest)).toBe(text);
});

// Only the first user counts: 1.0.0 is behind 1.0.1, while the others drop out by role, by block
// and by having no app. Without a known latest version the count is 0.
it("counts whose app is old: no administrator, nobody blocked, nobody without the app", () => {
  const users: StaffUser[] = [
    user,
    { ...user, role: "ADMIN" },
    { ...user, isActive: false },
    { ...user, appVersion: null },
  ];
  expect(outdatedStaff(users, "1.0.1")).toBe(1);
  expect(outdatedStaff(users, undefined)).toBe(0);
});

// Ranks decide before names: Ёлкин and Юдин have 0, the dispatcher Белова 1, the blocked engineer
// Яшин 2. The name only settles the tie at 0.
it("lists the active first, engineers before the others, by name", () => {
  const named = (fullName: string, change: Partial<StaffUser> = {}) => ({ ...user, fullName, ...change });
  const users = [
    named("Яшин", { isActive: false }),
    named("Белова", { role: "DISPATCHER" }),
    named("Юдин"),
    named("Ёлкин"),
  ];
  expect(inStaffOrder(users).map(({ fullName }) => fullName)).toEqual(["Ёлкин", "Юдин", "Белова", "Яшин"]);
});

describe("the phone on a user's card", () => {
  // Finds the row by its label, so undefined means that the card has no such row at all.
  const checkOf = (record: StaffUser) =>
    staffRows(record, "1.0.0", NOW).find(({ label }) => label === "Проверка уведомлений");
  // The two ages lie on either side of an hour, where a check starts to count as late. The latest
  // version equals the installed one, so a hint can come only from the check.
  it.each([
    [59, undefined, 0],
    [61, "warn", 1],
  ])("checked %s minutes ago: %s, %s hints", (minutes, tone, hints) => {
    const record = { ...user, notifyCheckedAt: checkedAgo(minutes) };
    expect(checkOf(record)?.tone).toBe(tone);
    expect(phoneHints(record, "1.0.0", NOW)).toHaveLength(hints);
  });
  it("tells nothing of a check for who has no app, or depends on none", () => {
    expect(checkOf({ ...user, appVersion: null })).toBeUndefined();
    expect(checkOf({ ...user, role: "DISPATCHER" })).toBeUndefined();
    // His app is behind 2.0.0, yet the role is looked at first and ends the matter with no hints.
    expect(phoneHints({ ...user, role: "DISPATCHER" }, "2.0.0", NOW)).toEqual([]);
  });
});

// The first number comes with the answer, the second from the card. The answer wins when both are
// there, as 3 over 5 shows, and its 0 counts as known, not as missing. 1, 3 and 5 take the three
// Russian plural forms.
it.each([
  [undefined, 5, "5 открытых заявок осталось на нём — переназначьте"],
  [undefined, undefined, "Проверьте его открытые заявки"],
  [1, undefined, "1 открытая заявка осталась на нём — переназначьте"],
  [3, 5, "3 открытые заявки остались на нём — переназначьте"],
  [5, undefined, "5 открытых заявок осталось на нём — переназначьте"],
  [0, undefined, "Орлов Игорь Викторович больше не сможет войти"],
])("blocked with %s open requests, %s on his card: %s", (openRequestsCount, known, text) => {
  expect(accessNotice({ ...user, isActive: false, openRequestsCount }, known)).toEqual([
    "Доступ заблокирован",
    text,
  ]);
});

describe("the invitation", () => {
  // The two slashes at the end of the web address are deliberate: the expected links hold none of
  // them doubled.
  const invitation = {
    companyName: "«Ковш»",
    fullName: "Орлов Игорь Викторович",
    role: "ENGINEER",
    email: "orlov@example.com",
    password: "Kd83",
    webUrl: "https://kalvor.example//",
  } as const;
  it("leads an engineer to the app", () => {
    expect(staffInvitation(invitation)).toBe(`Игорь, здравствуйте.
Для вас создана учётная запись в КАЛВОР — «Ковш», роль: инженер.

Где работать: мобильное приложение КАЛВОР для Android — скачать и установить:
https://kalvor.example/download

С компьютера — веб-кабинет:
https://kalvor.example

Логин: orlov@example.com
Временный пароль: Kd83

При первом входе придумайте свой пароль — до этого работать не получится.
Разрешите приложению уведомления: так вы сразу узнаете о новых заявках.`);
  });
  it("leads a dispatcher to the web site alone", () => {
    // A name of one word, with spaces around it, still has to give a clean greeting.
    const message = staffInvitation({ ...invitation, fullName: " Ольга ", role: "DISPATCHER", reset: true });
    expect(message).toMatch(
      /^Ольга, здравствуйте\.\nПароль для входа в КАЛВОР \(«Ковш»\) сброшен\.\n\nГде работать — веб/,
    );
    expect(message).not.toMatch(/download|уведомления/);
  });
});

it("offers operators only to who owns machines, and sends machines only for them", () => {
  expect(newUserRoles("FLEET_OWNER")).toEqual(["OPERATOR", "DISPATCHER", "ENGINEER", "MANAGER", "ADMIN"]);
  expect(newUserRoles("FACTORY")).toEqual(["ENGINEER", "DISPATCHER", "MANAGER", "ADMIN"]);
  // The spaces around the values must go, and a phone of blanks alone becomes null.
  const typed = { fullName: " Ким Ян ", email: " kim@example.com ", phone: " ", role: "OPERATOR" };
  const person = { fullName: "Ким Ян", email: "kim@example.com", phone: null };
  expect(newUserBody(typed, ["7"])).toEqual({ ...person, role: "OPERATOR", equipmentIds: ["7"] });
  expect(newUserBody({ ...typed, role: "ENGINEER" }, ["7"])).toEqual({ ...person, role: "ENGINEER" });
  // Two letters are below the least length of three, so there is no body to send.
  expect(newUserBody({ ...typed, fullName: "Ян" }, [])).toBeNull();
  expect(newUserBody({ ...typed, email: "kim" }, [])).toBeNull();
});
