/*
 * Checks the texts about unsent work: the total in the title, the count and word form for each
 * kind, and no notice when nothing waits.
 */
import { expect, test } from "vitest";
import { outboxNotice, removalNotice } from "./outboxNotice";

// Kinds with a count of 0 are left out, and 1, 2, 5 and 22 cover the three word forms: 22 takes
// the same one as 2.
test.each([
  [
    { photos: 2, steps: 5, feedback: 3 },
    "Ждут связи · 10",
    "Не отправлено: 2 снимка, 5 действий, 3 сообщения. Уйдут сами",
  ],
  [{ photos: 1, steps: 0, feedback: 0 }, "Ждут связи · 1", "Не отправлено: 1 снимок. Уйдут сами"],
  [{ photos: 0, steps: 22, feedback: 0 }, "Ждут связи · 22", "Не отправлено: 22 действия. Уйдут сами"],
])("%o", (unsent, title, beginning) => {
  expect(outboxNotice(unsent)).toEqual({ title, body: expect.stringMatching(`^${beginning}`) });
});

test("it stays away when nothing waits", () => {
  expect(outboxNotice({ photos: 0, steps: 0, feedback: 0 })).toBeNull();
});

test("whoever removes the app hears of everybody's work", () => {
  const owners = { photos: ["anna", "boris"], steps: ["boris"], feedback: [], videos: ["anna"] };
  const notice = removalNotice(owners, "anna");
  expect(notice?.title).toBe("Не удаляйте приложение · 4");
  expect(notice?.body).toMatch(/^Ваша .*: 1 снимок, 1 видео\..*\nРабота других .*: 1 снимок, 1 действие\./);
  // With nobody signed in no item counts as one's own, so all four fall under one line.
  expect(removalNotice(owners, undefined)?.body).toMatch(
    /^Работа, .*: 2 снимка, 1 действие, 1 видео\. Войдите/,
  );
  expect(removalNotice({ photos: [], steps: [], feedback: [], videos: [] }, "anna")).toBeNull();
});
