import { plural } from "@/model/text/texts";

/** How many items of the user's work each queue still holds. */
interface Unsent {
  photos: number;
  steps: number;
  feedback: number;
}

type Kind = keyof Unsent | "videos";

const WORDS: Record<Kind, [one: string, few: string, many: string]> = {
  photos: ["снимок", "снимка", "снимков"],
  steps: ["действие", "действия", "действий"],
  feedback: ["сообщение", "сообщения", "сообщений"],
  videos: ["видео", "видео", "видео"],
};

/** What waits, by its kinds, and how much it is in all; nothing when nothing does. */
function summary(unsent: Partial<Record<Kind, number>>): { sum: number; list: string } | null {
  const waiting = (Object.keys(WORDS) as Kind[])
    .map((kind) => ({ kind, count: unsent[kind] ?? 0 }))
    .filter(({ count }) => count > 0);
  if (waiting.length === 0) return null;
  return {
    sum: waiting.reduce((total, { count }) => total + count, 0),
    list: waiting.map(({ kind, count }) => `${count} ${plural(count, ...WORDS[kind])}`).join(", "),
  };
}

/** What the user reads about his work that is still on the phone; nothing when all of it has gone. */
export function outboxNotice(unsent: Unsent): { title: string; body: string } | null {
  const waiting = summary(unsent);
  return (
    waiting && {
      title: `Ждут связи · ${waiting.sum}`,
      body: `Не отправлено: ${waiting.list}. Уйдут сами, когда появится сеть, — не удаляйте приложение и не выходите из него.`,
    }
  );
}

/**
 * What goes with the app when somebody removes it: also the work of colleagues who have used this phone. It is given
 * as the users whose items each queue holds.
 */
export function removalNotice(
  owners: Record<Kind, string[]>,
  userId: string | undefined,
): { title: string; body: string } | null {
  const workOf = (picks: (owner: string) => boolean) =>
    summary(
      Object.fromEntries(Object.entries(owners).map(([kind, all]) => [kind, all.filter(picks).length])),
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
