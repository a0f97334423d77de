import type { Question } from "@/device/dialogType";
import { plural } from "@/model/text/texts";
import type { WorkQueue } from "@/sync/workQueue";

/** How much a queue holds of each user's work, by his id; of what waits, also how much waits for no network. */
export type Held = Record<string, { waiting: number; refused: number } & Record<HeldBy, number>>;

/** What work waits for when it is not a network, and how the notice puts it. */
const HELD_BY = {
  user: "Ждут вас",
  access: "Ждут, когда вернётся доступ",
  colleague: "Ждут вашего коллегу, пока он не войдёт здесь",
};
type HeldBy = keyof typeof HELD_BY;

export interface Unsent {
  queue: Pick<WorkQueue, "words" | "before" | "isOnHome" | "atSignOut" | "countsRefused">;
  held: Held;
}

export function heldOf(items: ReturnType<WorkQueue["items"]>): Held {
  const held: Held = {};
  for (const { userId, isRefused, waitsFor } of items) {
    const own = held[userId] ?? { ...NOTHING };
    held[userId] = own;
    own[isRefused ? "refused" : "waiting"] += 1;
    if (!isRefused && waitsFor && waitsFor !== "network") own[waitsFor] += 1;
  }
  return held;
}

const NOTHING = { waiting: 0, refused: 0, user: 0, access: 0, colleague: 0 };

function unsentOf({ queue, held }: Unsent, userId: string): number {
  const { waiting, refused } = held[userId] ?? NOTHING;
  return waiting + (queue.countsRefused ? refused : 0);
}

/** What waits, by its queues, and how much it is in all; nothing when nothing does. */
function summary(
  unsent: readonly Unsent[],
  countOf: (of: Unsent) => number,
): { sum: number; list: string } | null {
  const waiting = unsent.map((of) => ({ ...of.queue, count: countOf(of) })).filter(({ count }) => count > 0);
  if (waiting.length === 0) return null;
  return {
    sum: waiting.reduce((total, { count }) => total + count, 0),
    list: waiting
      .map(({ before = "", count, words }) => `${before}${count} ${plural(count, ...words)}`)
      .join(", "),
  };
}

/** What the user reads about his work that is still on the phone; nothing when all of it has gone. */
export function outboxNotice(
  unsent: readonly Unsent[],
  userId: string | undefined,
): { title: string; body: string; action?: string } | null {
  if (userId === undefined) return null;
  const counted = unsent.filter(({ queue }) => queue.isOnHome);
  const waiting = summary(counted, (of) => unsentOf(of, userId));
  if (!waiting) return null;
  const heldBy = (what: HeldBy) =>
    counted.reduce((sum, { queue, held: { [userId]: own = NOTHING } }) => {
      return sum + own[what] + (what === "user" && queue.countsRefused ? own.refused : 0);
    }, 0);
  const held = (Object.keys(HELD_BY) as HeldBy[])
    .map((what) => ({ what, count: heldBy(what) }))
    .filter(({ count }) => count > 0);
  const told = held.map(({ what, count }) => `${HELD_BY[what]}: ${count}. `).join("");
  const keep = "удаляйте приложение и не выходите из него.";
  const list = `${waiting.list}. ${told}`;
  const areAllHeld = held.reduce((sum, { count }) => sum + count, 0) === waiting.sum;
  if (areAllHeld) return { title: `Не отправлено · ${waiting.sum}`, body: `${list}Не ${keep}` };
  return {
    title: `Ждут связи · ${waiting.sum}`,
    body: `Не отправлено: ${list}${told ? "Остальные уйдут" : "Уйдут"} сами, когда появится сеть, — не ${keep}`,
    action: "Отправить сейчас",
  };
}

/** What a user who has unsent work is asked before he signs out. */
export function signOutQuestion(unsent: readonly Unsent[], userId: string): Question | false {
  const waiting = unsent
    .map((of) => ({ word: of.queue.atSignOut, count: unsentOf(of, userId) }))
    .filter(({ word, count }) => word && count > 0)
    .map(({ word, count }) => `${word}: ${count}`);
  return (
    waiting.length > 0 && {
      title: "Есть неотправленное",
      text: `Не отправлено ${waiting.join(", ")}. Всё сохранится на телефоне и отправится, когда вы снова войдёте.`,
      yes: "Выйти",
      no: "Остаться",
      destructive: true,
    }
  );
}

/** What goes with the app when somebody removes it: also the work of colleagues who have used this phone. */
export function removalNotice(
  unsent: readonly Unsent[],
  userId: string | undefined,
): { title: string; body: string } | null {
  const workOf = (picks: (owner: string) => boolean) =>
    summary(unsent, ({ held }) =>
      Object.entries(held)
        .filter(([owner]) => picks(owner))
        .reduce((total, [, { waiting, refused }]) => total + waiting + refused, 0),
    );
  const own = workOf((owner) => owner === userId);
  const others = workOf((owner) => owner !== userId);
  if (!own && !others) return null;
  const lines = [
    own && `Ваша работа, которой нет на сервере: ${own.list}. Дождитесь, пока она уйдёт.`,
    others &&
      (userId === undefined
        ? `Работа, которой нет на сервере: ${others.list}. Войдите, чтобы она ушла: без приложения она пропадёт.`
        : `Работа других сотрудников, которой нет на сервере: ${others.list}. Без приложения она пропадёт: пусть каждый сначала войдёт здесь ещё раз.`),
  ];
  return {
    title: `Не удаляйте приложение · ${(own?.sum ?? 0) + (others?.sum ?? 0)}`,
    body: lines.filter(Boolean).join("\n"),
  };
}
