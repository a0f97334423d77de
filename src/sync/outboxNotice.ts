import { plural } from "@/model/text/texts";

/** How many items of the user's work each queue still holds. */
interface Unsent {
  photos: number;
  steps: number;
  feedback: number;
}

const WORDS: Record<keyof Unsent, [one: string, few: string, many: string]> = {
  photos: ["снимок", "снимка", "снимков"],
  steps: ["действие", "действия", "действий"],
  feedback: ["сообщение", "сообщения", "сообщений"],
};

/** What the user reads about his work that is still on the phone; nothing when all of it has gone. */
export function outboxNotice(unsent: Unsent): { title: string; body: string } | null {
  const waiting = (Object.keys(WORDS) as (keyof Unsent)[]).filter((kind) => unsent[kind] > 0);
  if (waiting.length === 0) return null;
  const sum = waiting.reduce((total, kind) => total + unsent[kind], 0);
  const list = waiting.map((kind) => `${unsent[kind]} ${plural(unsent[kind], ...WORDS[kind])}`).join(", ");
  return {
    title: `Ждут связи · ${sum}`,
    body: `Не отправлено: ${list}. Уйдут сами, когда появится сеть, — не удаляйте приложение и не выходите из него.`,
  };
}
