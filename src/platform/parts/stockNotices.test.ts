/*
 * Follows one refill through its three outcomes and checks the wording of each.
 */
import { expect, test } from "vitest";
import { refillText } from "./stockNotices";

test("the answer to a refill names what was sent", () => {
  const line = { part: { name: "Фильтр", article: "Ф-1", unit: "шт" }, quantity: 2 };
  // Six lines are one more than the text lists, so the last is folded into a count. They carry no
  // `sent`, which is why the completed refill reads 0 and not 2.
  const refill = {
    warehouse: { name: "УАЗ" },
    requestedBy: { fullName: "Орлов И. П." },
    lines: Array(6).fill(line),
    comment: null,
  };
  const pending = refillText({ ...refill, status: "PENDING" });
  expect(pending.title).toBe("Пополнить «УАЗ»: 6 поз.");
  expect(pending.body).toMatch(/^Орлов И. П.: (Фильтр Ф-1 — 2 шт; ){5}и ещё 1$/);
  expect(refillText({ ...refill, status: "DONE", lines: [line] }).body).toBe("Фильтр Ф-1 — 0 шт");
  expect(refillText({ ...refill, status: "REJECTED" }).body).toBe("");
});
