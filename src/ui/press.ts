import type { QueryClient, QueryKey } from "@tanstack/react-query";
import { close, type Deed, DONE_BEFORE, doDeed, lookFor, type Outcome } from "@/core/deed";
import { ApiError, isTemporaryError, NoResponseError, OfflineError } from "@/core/errors";
import { readAgain } from "@/core/readAgain";
import type { NoRecord, Taken } from "@/core/taken";
import { currentSignIn, signedInUserId } from "@/core/tokens";
import { ask, tell } from "@/device/dialogs";
import type { Question } from "@/device/dialogType";
import { type RefusedAs, refusalOf } from "./changeRules";
import { keystrokes } from "./keystrokes";
import { pressedButton, raiseShield } from "./shield";

interface SendContext {
  /** The record's version that the form was opened with. */
  version: string | undefined;
  /** Stays the same while the same input is sent again after a lost answer. Goes along with all that is created. */
  key: string;
  /** Whose press it is: calls after the first name him, or they could go out in the next user's name. */
  user: string | undefined;
}

export interface ChangeOptions<Input, Answer> {
  /** A question to answer before anything is sent; false: there is nothing to ask. */
  ask?(input: Input): Question | false | Promise<Question | false>;
  /**
   * What the phone has to do before, in the user's name: at every press that he confirms, also when an earlier one proves
   * to have reached the server and nothing is sent.
   */
  first?(user: string): Promise<void>;
  send(input: Input, context: SendContext): Promise<Answer>;
  /** How the deed shows in the record on which its button stands, or why it needs none. */
  taken: NoRecord | ((input: Input) => Taken<Answer> | NoRecord);
  /** The version of the record on screen. The one of the first draw is kept until the form is opened anew. */
  version?: string;
  /** Key prefixes of what else the change touches, read again after every call. */
  refresh?: readonly QueryKey[];
  done?(answer: Answer, input: Input): void;
  /**
   * The alert after a refusal: its title, and its text where the failure has none of its own. "here", alone or as the
   * title, when the form shows it in place; a function where something else happens, with the title of an alert that
   * needs none of its own.
   */
  refused?: readonly [title: string, fallback: string] | "here" | ((failure: Error, title: string) => void);
  /** The alert when no answer comes, said at once and for good: the user does it again when he has a network. */
  unanswered?: readonly [title: string, text: string];
  /** Names of the fields on the form: their errors go under them. */
  fields?: readonly string[];
  /** Refusals put under a field by their code: `{ DUPLICATE: ["email", "Такая почта уже есть"] }`. */
  refusedAs?: RefusedAs;
}

export interface Shown {
  busy: boolean;
  ok: boolean;
  /** A refusal to show in place; what an alert has said is not repeated. */
  error: Error | null;
  fields: Record<string, string>;
}

export const IDLE: Shown = { busy: false, ok: false, error: null, fields: {} };

const REFUSED = ["Не получилось", "Проверьте связь"] as const;
const UNKNOWN = [
  "Нет связи с сервером",
  "Дошло ли, пока неизвестно. Не закрывайте приложение: оно скажет, если нужно повторить",
] as const;
/** Where no record tells, nobody knows whether "Не сохранено" would be true. */
const TRY_AGAIN = ["Нет связи с сервером", "Дошло ли, неизвестно. Проверьте интернет и повторите"] as const;
/** As the server's word for the callers, like `DONE_BEFORE`: the line may be back by now. */
const notArrived = (message: string) => new ApiError(503, { code: "NOT_ARRIVED", message });
const NOT_ARRIVED = notArrived("До сервера не дошло. Повторите");
const NOT_ARRIVED_FROM_AWAY = notArrived("До сервера это не дошло. Откройте этот экран снова и повторите");
/** How often a record is asked for a deed without an answer, with its form in sight and without. */
const ASK_MS = { inSight: 4000, away: 30_000 };

/** The presses of one form or button, one at a time. `show` puts on the screen what there is to say of them. */
export function presses<Input, Answer>(queries: QueryClient, show: (state: Shown) => void) {
  const owner = {};
  const openedAt = performance.now();
  let drawn: ChangeOptions<Input, Answer> | undefined;
  let version: string | undefined;
  /** The last press was refused for its version: the user has the fresh record before him, and the next means that one. */
  let isOutdated = false;
  let isRunning = false;
  let isInSight = false;
  /** Keys that were typed while something else was in sight belong to other forms. */
  let typedElsewhere = 0;
  let coveredAt = 0;
  /** The deed that may still turn out to be done, and what follows then. */
  let open: { deed: Deed; find(wasInSight?: boolean): void } | null = null;

  const typed = () => keystrokes() - typedElsewhere;

  async function run(input: Input): Promise<void> {
    if (isRunning || !drawn) return;
    isRunning = true;
    const options = drawn;
    const button = pressedButton();
    if (button !== null) raiseShield();
    if (isOutdated) version = drawn.version;
    isOutdated = false;
    const signIn = currentSignIn();
    const isOver = () => options.taken !== "signsIn" && signIn !== currentSignIn();
    const typedThen = typed();
    const pressedAt = performance.now();
    let taken: Taken<Answer> | undefined;
    let isRefreshed = false;
    const refresh = () => {
      for (const key of options.refresh ?? []) void readAgain(queries, key, taken?.record.queryKey);
    };

    const outcome = await outcomeOf<Answer>(async () => {
      const named = typeof options.taken === "function" ? options.taken(input) : options.taken;
      taken = typeof named === "string" ? undefined : named;
      const question = await options.ask?.(input);
      if ((question && !(await ask(question))) || isOver()) return null;
      if (question && button !== null) raiseShield();
      open = null;
      show({ ...IDLE, busy: true });
      const user = signedInUserId() ?? undefined;
      if (user && options.first) {
        await options.first(user);
        if (isOver()) return null;
      }
      let { send: call } = options;
      const changed = async () => {
        await nextDraw();
        version = drawn?.version;
        // A button without a form sends the version on the screen.
        if (drawn) call = drawn.send;
      };
      const send = async (key: string) => {
        try {
          const answer = await call(input, { version, key, user });
          isRefreshed = true;
          return answer;
        } finally {
          refresh();
        }
      };
      return doDeed(queries, { owner, openedAt, pressedAt, input, taken, send, changed });
    });

    // The button rests when the screen shows what was read, or it would offer the same once more.
    if (outcome && taken) await nextDraw();
    isRunning = false;
    if (isOver()) return show(IDLE);
    // What was found while the question stood there has waited for its answer.
    if (!outcome) return open?.find();

    const finish = (answer: Answer) => {
      open = null;
      // What the form's own save has led to is its new opening, and no colleague's change.
      version = drawn?.version;
      if (!isRefreshed) refresh();
      if (taken?.removes) raiseShield();
      show({ ...IDLE, ok: true });
      options.done?.(answer, input);
    };
    if (!outcome.failure) return finish(outcome.answer);

    const { failure, deed, isUnknown } = outcome;
    isOutdated = (failure as { code?: unknown }).code === "STALE_VERSION";
    const refuseIt = (isMissing?: boolean) => refuse(failure, options, button, isMissing);
    const find = (wasInSight = isInSight) => {
      if (!deed?.found || open?.deed !== deed || !wasInSight || isRunning || isOver()) return;
      close(deed);
      if (typed() === typedThen) return finish(deed.found.answer as Answer);
      open = null;
      version = drawn?.version;
      refuse(DONE_BEFORE, options, button);
    };
    if (!deed) return refuseIt();
    open = { deed, find };
    deed.onFound = () => {
      // The button may go with what was read.
      const wasInSight = isInSight;
      void nextDraw().then(() => find(wasInSight));
    };
    if (deed.found) {
      show(IDLE);
      return find();
    }
    if (!isUnknown) return refuseIt(outcome.isMissing);
    const isToldForGood = !!options.unanswered && isSilent(failure);
    if (isToldForGood) refuseIt();
    else tellUnknown(options);
    const isMissing = await isMissingIn(deed, isOver);
    if (isMissing !== undefined && !isToldForGood) refuseIt(isMissing);
  }

  /**
   * Asks for the record until it can be read, or is refused, and gives whether it shows that the deed is not done. Nothing
   * when the deed is no longer this form's concern.
   */
  async function isMissingIn(deed: Deed, isOver: () => boolean): Promise<boolean | undefined> {
    const isOpen = () => !deed.found && open?.deed === deed && !isOver();
    for (;;) {
      await new Promise((resolve) => setTimeout(resolve, isInSight ? ASK_MS.inSight : ASK_MS.away));
      if (!isOpen()) return undefined;
      // The next press, or the question before it, comes first.
      if (isRunning) continue;
      const failure = await lookFor(queries, deed);
      if (isRunning) continue;
      if (!failure || !isTemporaryError(failure)) return isOpen() ? !failure : undefined;
    }
  }

  function tellUnknown({ refused }: ChangeOptions<Input, Answer>): void {
    if (isInPlace(refused)) show({ ...IDLE, error: new Error(UNKNOWN.join(". ")) });
    else show(IDLE);
    // Whoever has left hears of it once it is known.
    if (!isInPlace(refused) && isInSight) void tell(...UNKNOWN);
  }

  /** `isMissing`: the record shows that a deed without an answer is not done. */
  function refuse(
    cause: Error,
    options: ChangeOptions<Input, Answer>,
    button: string | null,
    isMissing = false,
  ): void {
    const { refused = REFUSED, unanswered } = options;
    if (unanswered && isSilent(cause)) {
      show(IDLE);
      return void tell(...unanswered);
    }
    const failure = isMissing && isSilent(cause) ? NOT_ARRIVED : cause;
    const [place, fallback] = typeof refused === "object" ? refused : [refused, REFUSED[1]];
    const { fields, message } = refusalOf(failure, options.fields ?? [], fallback, options.refusedAs);
    show({ ...IDLE, fields, error: place === "here" ? inPlace(failure, message) : null });
    // Whoever has left the form asks himself what this is about.
    const title = button && !isInSight ? `«${button}» не выполнено` : REFUSED[0];
    const told = failure === NOT_ARRIVED && !isInSight ? NOT_ARRIVED_FROM_AWAY : failure;
    const text = told === failure ? message : told.message;
    if (failure === DONE_BEFORE && (place !== "here" || !isInSight))
      void tell("Уже отправлено", failure.message);
    else if (typeof place === "function") place(told, title);
    else if (place !== "here" && isSilent(failure) && options.taken === "repeatable") void tell(...TRY_AGAIN);
    else if (place !== "here" && text !== null) void tell(place === REFUSED[0] ? title : place, text);
    // Whoever has left the form, or whose form went with what was read, would never hear of it.
    else if (!isInSight) void tell(title, text ?? Object.values(fields).join("\n"));
  }

  return {
    run: (input: Input) => void run(input),
    clear(): void {
      if (isRunning) return;
      open = null;
      show(IDLE);
    },
    /** Takes note of what is on the screen. */
    draw(options: ChangeOptions<Input, Answer>): void {
      if (!drawn) version = options.version;
      drawn = options;
    },
    /** The form comes into sight. Gives what to do when it leaves. */
    enter(): () => void {
      isInSight = true;
      typedElsewhere += keystrokes() - coveredAt;
      open?.find();
      return () => {
        isInSight = false;
        coveredAt = keystrokes();
      };
    },
  };
}

/** Until the screen shows what was read: its parts hear of it in the next turn. */
const nextDraw = () => new Promise<void>((resolve) => setTimeout(resolve, 16));

const isSilent = (failure: Error) => failure instanceof OfflineError || failure instanceof NoResponseError;

const isInPlace = (refused: ChangeOptions<never, never>["refused"]) => [refused].flat()[0] === "here";

/** The failure as the form shows it: with a message that users can read, or not at all when the fields say it. */
function inPlace(failure: Error, message: string | null): Error | null {
  if (message === null || message === failure.message) return message === null ? null : failure;
  return new Error(message, { cause: failure });
}

async function outcomeOf<Answer>(
  work: () => Promise<Outcome<Answer> | null>,
): Promise<Outcome<Answer> | null> {
  try {
    return await work();
  } catch (failure) {
    const error = failure instanceof Error ? failure : new Error(String(failure));
    return { failure: error, isUnknown: false };
  }
}
