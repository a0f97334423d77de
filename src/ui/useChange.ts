import { type QueryKey, useQueryClient } from "@tanstack/react-query";
import { useEffect, useRef, useState } from "react";
import { isTemporaryError } from "@/core/errors";
import { inTime } from "@/core/http";
import { readAgain } from "@/core/readAgain";
import type { Look, Taken } from "@/core/taken";
import { currentSignIn, signedInUserId } from "@/core/tokens";
import { ask, tell } from "@/device/dialogs";
import type { Question } from "@/device/dialogType";
import { type RefusedAs, refusalOf } from "./changeRules";
import { pressedSince } from "./lastPress";
import { LOOK_MS, oneDeed } from "./oneDeed";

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
  send(input: Input, context: SendContext): Promise<Answer>;
  /**
   * How the deed shows on the server when its answer was lost: `becomes`, `appears` or `taken` of `core/taken`. For
   * steps, and for bookings of stock or money.
   */
  taken?(input: Input): Taken<Answer> | undefined;
  /** The version of the record on screen. The one of the first draw is kept until the form is opened anew. */
  version?: string;
  /** Key prefixes of what the change touches, read again after every call. */
  refresh?: readonly QueryKey[];
  done?(answer: Answer, input: Input): void;
  /**
   * The alert after a refusal: its title, and its text where the failure has none of its own. "here", alone or as the
   * title, when the form shows it in place; a function where something else happens.
   */
  refused?: readonly [title: string, fallback: string] | "here" | ((failure: Error) => void);
  /** Names of the fields on the form: their errors go under them. */
  fields?: readonly string[];
  /** Refusals put under a field by their code: `{ DUPLICATE: ["email", "Такая почта уже есть"] }`. */
  refusedAs?: RefusedAs;
  /** The change itself signs in or out. Any other belongs to the sign-in that began it, and ends with it. */
  signsIn?: boolean;
}

export interface Change<Input = void> {
  run(input: Input): void;
  busy: boolean;
  ok: boolean;
  /** No answer came, and nobody knows what became of the press: the next one hears of it. */
  isLost: boolean;
  /** A refusal to show in place; what an alert has said is not repeated. */
  error: Error | null;
  fields: Record<string, string>;
  /** Takes away what the last call left to show. */
  clear(): void;
}

const REFUSED = ["Не получилось", "Проверьте связь"] as const;
/** Whoever had a message before him for so long has read it. */
const READING_MS = 3000;
/** Until the screen shows what was read. */
const DRAWING_MS = 100;
const IDLE = { busy: false, ok: false, isLost: false, error: null, fields: {} };

/** A change sent to the server: one press is one deed, and a refusal keeps what was typed. */
export function useChange<Input = void, Answer = unknown>(
  options: ChangeOptions<Input, Answer>,
): Change<Input> {
  const queries = useQueryClient();
  const [state, setState] = useState<Omit<Change, "run" | "clear">>(IDLE);
  const [version] = useState(options.version);
  // A state would come a draw late, and two quick taps would send twice.
  const running = useRef(false);
  const [deed] = useState(() => oneDeed<Answer>());
  const isInSight = useInSight();

  const refuse = (
    error: Error,
    { isRead, isOver, isDone }: { isRead: Promise<unknown>; isOver(): boolean; isDone(): Promise<boolean> },
  ) => {
    const { refused = REFUSED } = options;
    const [place, fallback] = typeof refused === "object" ? refused : [refused, REFUSED[1]];
    const { fields, message } = refusalOf(error, options.fields ?? [], fallback, options.refusedAs);
    const isLost = !!options.taken && isTemporaryError(error);
    setState({ ...IDLE, isLost, fields, error: place === "here" ? inPlace(error, message) : null });
    if (typeof place === "function") return place(error);
    if (place !== "here" && message !== null) return tell(place, message);
    // Whoever has left the form would never hear of it.
    const tellAway = () => tell(REFUSED[0], message ?? Object.values(fields).join("\n"));
    if (!isInSight()) return tellAway();
    // Nor would he whose form goes with what is read again, such as that of a step which a colleague has taken.
    const since = performance.now();
    const isGone = () => !isInSight() && !isOver() && !pressedSince(since);
    // After a lost answer it is mostly his own deed that took the form away.
    const mayBeDone = async () => isTemporaryError(error) && (!options.taken || (await isDone()));
    const tellIfGone = async () => isGone() && !(await mayBeDone()) && isGone() && tellAway();
    isRead.then(() => performance.now() - since < READING_MS && setTimeout(tellIfGone, DRAWING_MS));
  };

  const run = async (input: Input) => {
    if (running.current) return;
    running.current = true;
    const signIn = currentSignIn();
    const isOver = () => !options.signsIn && signIn !== currentSignIn();
    let look: Look<Answer> | undefined;
    const outcome = await outcomeOf(async () => {
      const question = await options.ask?.(input);
      if ((question && !(await ask(question))) || isOver()) return null;
      setState({ ...IDLE, busy: true });
      const user = signedInUserId() ?? undefined;
      const send = (key: string) => options.send(input, { version, key, user });
      look = options.taken?.(input)?.(queries);
      return { answer: await deed(input, { send, look }) };
    });
    running.current = false;
    if (outcome && isOver()) return setState(IDLE);
    if (!outcome) return;
    const { failure } = outcome;
    const isRead = Promise.all((options.refresh ?? []).map((queryKey) => readAgain(queries, queryKey)));
    const isDone = async () => {
      const answer = look && (await inTime(LOOK_MS, look()).catch(() => undefined));
      if (answer === undefined || isOver()) return false;
      options.done?.(answer, input);
      return true;
    };
    if (failure) refuse(failure, { isRead, isOver, isDone });
    else {
      setState({ ...IDLE, ok: true });
      options.done?.(outcome.answer, input);
    }
  };

  return { ...state, run, clear: () => setState(IDLE) };
}

/** Whether the component is on the screen: neither closed nor covered by another screen. */
function useInSight(): () => boolean {
  const inSight = useRef(false);
  useEffect(() => {
    inSight.current = true;
    return () => {
      inSight.current = false;
    };
  }, []);
  return () => inSight.current;
}

/** The failure as the form shows it: with a message that users can read, or not at all when the fields say it. */
function inPlace(failure: Error, message: string | null): Error | null {
  if (message === null || message === failure.message) return message === null ? null : failure;
  return new Error(message, { cause: failure });
}

type Outcome<Answer> = { answer: Answer; failure?: undefined } | { failure: Error } | null;

async function outcomeOf<Answer>(work: () => Promise<{ answer: Answer } | null>): Promise<Outcome<Answer>> {
  try {
    return await work();
  } catch (failure) {
    return { failure: failure instanceof Error ? failure : new Error(String(failure)) };
  }
}
