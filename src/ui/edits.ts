import { isTemporaryError } from "@/core/errors";
import { hasKept } from "@/core/taken";
import { AppError } from "@/model/server/errors";

/** Fields that hold together: of two people's changes they would make a record that neither wanted. */
export type Together<Body> = readonly (readonly (keyof Body & string)[])[];

const CHANGED_MEANWHILE = "Данные изменились. Проверьте их и повторите";

/** The form sends null for what is not there: an empty text is a wish of its own, which the server may refuse. */
const isEmptied = (shown: object, name: string, value: unknown) =>
  value === "" && (shown as Record<string, unknown>)[name] === null;

/**
 * The changes of one form to a record without a version. Only what its user has changed is his: the rest goes out as the
 * server has it at the press, or it would undo what colleagues have saved meanwhile. `shown` is the record on the screen,
 * and `readNow` gives the one on the server, both as the form would send them.
 */
export function edits<Body extends object>(together: Together<Body> = []) {
  /**
   * Fields that went out, answered or not, as the record had them before: the server may have the new ones for as long as
   * the screen shows no others.
   */
  const sent = new Map<string, unknown>();

  return {
    changed(body: Body, shown: Body | null | undefined): Partial<Body> {
      if (!shown) return body;
      for (const [name, before] of sent) if (!hasKept(shown, { [name]: before })) sent.delete(name);
      const isChanged = ([name, value]: [string, unknown]) =>
        sent.has(name) || isEmptied(shown, name, value) || !hasKept(shown, { [name]: value });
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
      const before = now ?? shown;
      const body = { ...before, ...changes } as Body;
      const isTorn = together.some((names) => {
        const differs = (wanted: Body) =>
          names.some((name) => !hasKept(now, { [name]: wanted[name] ?? null }));
        const isOurs = names.some((name) => name in changes);
        return isOurs && !!now && !!shown && differs(shown) && differs({ ...shown, ...changes });
      });
      if (isTorn) throw new AppError("STALE_VERSION", CHANGED_MEANWHILE);
      const remember = () => {
        for (const [name, value] of Object.entries(changes))
          if (!hasKept(before, { [name]: value })) sent.set(name, before?.[name as keyof Body] ?? null);
      };
      try {
        const answer = await call(body);
        sent.clear();
        remember();
        return answer;
      } catch (failure) {
        if (isTemporaryError(failure)) remember();
        throw failure;
      }
    },
  };
}
