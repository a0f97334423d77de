import { isTemporaryError } from "@/core/errors";
import { hasKept } from "@/core/taken";
import { AppError } from "@/model/server/errors";

/** Fields that hold together: of two people's changes they would make a record that neither wanted. */
export type Together<Body> = readonly (readonly (keyof Body & string)[])[];

const CHANGED_MEANWHILE = "Данные изменились. Проверьте их и повторите";

/**
 * The changes of one form to a record without a version. Only what its user has changed is his: the rest goes out as the
 * server has it at the press, or it would undo what colleagues have saved meanwhile. `shown` is the record on the screen,
 * and `readNow` gives the one on the server, both as the form would send them.
 */
export function edits<Body extends object>(together: Together<Body> = []) {
  /**
   * Fields that went out without an answer, as the screen showed them then: the server may have the new ones for as long
   * as it shows no others.
   */
  const unanswered = new Map<string, unknown>();

  return {
    changed(body: Body, shown: Body | null | undefined): Partial<Body> {
      if (!shown) return body;
      const isUnknown = (name: string) =>
        unanswered.has(name) && hasKept(shown, { [name]: unanswered.get(name) });
      const isChanged = ([name, value]: [string, unknown]) =>
        isUnknown(name) || !hasKept(shown, { [name]: value });
      return Object.fromEntries(Object.entries(body).filter(isChanged)) as Partial<Body>;
    },

    async send<Answer>(
      changes: Partial<Body>,
      shown: Body | null | undefined,
      readNow: () => Promise<Body | null | undefined>,
      call: (body: Body) => Promise<Answer>,
    ): Promise<Answer> {
      const now = await readNow();
      // Gone, or nothing that the form can send: what its user saw holds.
      const body = { ...(now ?? shown), ...changes } as Body;
      const isTorn = together.some((names) => {
        const differs = (wanted: Body) =>
          names.some((name) => !hasKept(now, { [name]: wanted[name] ?? null }));
        const isOurs = names.some((name) => name in changes);
        return isOurs && !!now && !!shown && differs(shown) && differs({ ...shown, ...changes });
      });
      if (isTorn) throw new AppError("STALE_VERSION", CHANGED_MEANWHILE);
      try {
        const answer = await call(body);
        unanswered.clear();
        return answer;
      } catch (failure) {
        if (isTemporaryError(failure))
          for (const name of Object.keys(changes)) unanswered.set(name, shown?.[name as keyof Body] ?? null);
        throw failure;
      }
    },
  };
}
