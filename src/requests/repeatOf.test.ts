/*
 * Checks the wording about an earlier repair of the same unit, on screen and in a notice.
 */
import { expect, test } from "vitest";
import { repeatNotificationText, repeatOfText } from "./repeatOf";

// In Moscow the repair was closed on the next day.
const earlier = { id: "1", number: "З-12", closedAt: "2026-06-10T22:00:00Z", engineer: "Орлов И. В." };

// 22:00 UTC on 10 June is 01:00 on 11 June in Moscow, hence 11.06. No time zone is passed, so the
// default has to give that day. An engineer sees neither the colleague's name nor the advice about
// the warranty.
test.each([
  [earlier, true, "Машину уже чинили по этому узлу", "З-12 от 11.06"],
  [
    earlier,
    false,
    "Повтор после ремонта",
    "З-12 от 11.06 (инженер Орлов И. В.) — проверьте гарантию на работы",
  ],
  [
    { ...earlier, engineer: null },
    false,
    "Повтор после ремонта",
    "З-12 от 11.06 — проверьте гарантию на работы",
  ],
])("a repeat of %j reads (to an engineer: %s) %s", (previous, forEngineer, title, body) => {
  expect(repeatOfText(previous, forEngineer)).toEqual({ title, body });
});

test("the notice of a repeat names the earlier repair and its engineer", () => {
  const { title, body } = repeatNotificationText("З-15", "Э-14", earlier);
  expect(title).toBe("Повтор после ремонта: З-15 (Э-14)");
  expect(body).toBe("Прошлый ремонт З-12 11.06, инженер Орлов И. В. — проверьте гарантию на работы");
});
