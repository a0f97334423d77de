/*
 * Checks the wording built from the counts of unsent work: the notice on the home, the question
 * before a sign-out and the warning before the app is removed. Short strings of owners or lists of
 * reasons go through heldOf first, so counting and wording are tested together.
 */
import { expect, test } from "vitest";
import type { WaitsFor } from "@/sync/queueRules";
import { heldOf, outboxNotice, removalNotice, signOutQuestion, type Unsent } from "./outboxNotice";

/**
 * The kinds differ in what decides the counts: only photos count refused items, videos are not on
 * the home, and marks have no word for the sign-out. Their order here is the order in the expected
 * texts.
 */
const KINDS = {
  photos: {
    words: ["снимок", "снимка", "снимков"],
    isOnHome: true,
    atSignOut: "снимков",
    countsRefused: true,
  },
  videos: { words: ["видео", "видео", "видео"], atSignOut: "видео" },
  steps: { words: ["действие", "действия", "действий"], isOnHome: true, atSignOut: "действий" },
  marks: { words: ["отметка", "отметки", "отметок"], before: "смена — ", isOnHome: true },
} satisfies Record<string, Unsent["queue"]>;

/** The users whose items each queue holds: "anna anna!" is one that waits and one that was refused. */
const unsent = (owners: Partial<Record<keyof typeof KINDS, string>>): Unsent[] =>
  Object.entries(KINDS).map(([kind, queue]) => {
    const items = owners[kind as keyof typeof KINDS]?.split(" ") ?? [];
    const held = items.map((item) => ({ userId: item.replace("!", ""), isRefused: item.endsWith("!") }));
    return { queue, held: heldOf(held) };
  });

const times = (count: number) => Array(count).fill("anna").join(" ");

// In the first row Anna has 2 photos, since her refused one counts, 5 steps and 3 marks: 10 on the
// home. Her video appears only in the sign-out question, which in turn leaves out the marks. A
// refused step alone counts nowhere, so the third row expects neither text.
test.each<[Parameters<typeof unsent>[0], title: string | undefined, list: string, asked: string | undefined]>(
  [
    [
      { photos: "anna anna! boris", steps: times(5), marks: times(3), videos: "anna" },
      "Ждут связи · 10",
      "2 снимка, 5 действий, смена — 3 отметки",
      "снимков: 2, видео: 1, действий: 5",
    ],
    [{ photos: "anna!" }, "Не отправлено · 1", "1 снимок", "снимков: 1"],
    [{ steps: "anna! boris" }, undefined, "", undefined],
    [{ marks: "anna" }, "Ждут связи · 1", "смена — 1 отметка", undefined],
    [{ videos: "anna" }, undefined, "", "видео: 1"],
  ],
)("%o", (owners, title, list, asked) => {
  const notice = outboxNotice(unsent(owners), "anna");
  expect(notice?.title).toBe(title);
  // Title and body are joined because "Не отправлено" stands in the title when every item is held
  // by something other than the network, and in the body otherwise.
  if (title) expect(`${notice?.title} ${notice?.body}`).toMatch(new RegExp(`Не отправлено.* ${list}\\. `));
  const question = signOutQuestion(unsent(owners), "anna") || undefined;
  expect(question?.text?.split(". ")[0]).toBe(asked && `Не отправлено ${asked}`);
});

test("the notice promises to send only what waits for a network", () => {
  const said = (...waitsFor: (WaitsFor | null)[]) => {
    const items = waitsFor.map((what) => ({ userId: "anna", isRefused: false, waitsFor: what }));
    const notice = outboxNotice([{ queue: KINDS.steps, held: heldOf(items) }], "anna");
    expect(!!notice?.action).toBe(notice?.title.startsWith("Ждут связи"));
    // The first sentence is the list of counts, checked above; what is left says who or what the
    // work waits for.
    return notice?.body.split(". ").slice(1);
  };
  const rest = "удаляйте приложение и не выходите из него.";
  // An item with no reason at all is treated like one that waits for the network.
  expect(said("network", null)).toEqual([`Уйдут сами, когда появится сеть, — не ${rest}`]);
  expect(said("user", "user")).toEqual(["Ждут вас: 2", `Не ${rest}`]);
  expect(said("access")).toEqual(["Ждут, когда вернётся доступ: 1", `Не ${rest}`]);
  // Two of the three are held, so the promise to send covers only the remaining one.
  expect(said("user", "colleague", "network")).toEqual([
    "Ждут вас: 1",
    "Ждут вашего коллегу, пока он не войдёт здесь: 1",
    `Остальные уйдут сами, когда появится сеть, — не ${rest}`,
  ]);
});

test("whoever removes the app hears of everybody's work", () => {
  const work = unsent({ photos: "anna boris!", steps: "boris", videos: "anna" });
  const notice = removalNotice(work, "anna");
  // Removal spares nothing, so flags don't matter: Anna's photo and video and Boris's refused
  // photo and step make 4.
  expect(notice?.title).toBe("Не удаляйте приложение · 4");
  expect(notice?.body).toMatch(/^Ваша .*: 1 снимок, 1 видео\..*\nРабота других .*: 1 снимок, 1 действие\./);
  // With no user known, nobody's work is "own", and the photos of both owners merge into 2.
  expect(removalNotice(work, undefined)?.body).toMatch(
    /^Работа, .*: 2 снимка, 1 видео, 1 действие\. Войдите/,
  );
  expect(removalNotice(unsent({}), "anna")).toBeNull();
});
