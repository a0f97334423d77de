import { type QueryKey, useQueryClient } from "@tanstack/react-query";
import { useRef, useState } from "react";
import { readAgain } from "@/core/readAgain";
import { ask, tell } from "@/device/dialogs";
import type { Question } from "@/device/dialogType";
import { type RefusedAs, refusalOf, repeatKeys } from "./changeRules";

interface SendContext {
  /** The record's version that the form was opened with. */
  version: string | undefined;
  /** Stays the same while the same input is sent again after a lost answer. */
  key: string;
}

export interface ChangeOptions<Input, Answer> {
  /** A question to answer before anything is sent; false: there is nothing to ask. */
  ask?(input: Input): Question | false | Promise<Question | false>;
  send(input: Input, context: SendContext): Promise<Answer>;
  /** The version of the record on screen. The one of the first draw is kept until the form is opened anew. */
  version?: string;
  /** Key prefixes of what the change touches, read again after the call. */
  refresh?: readonly QueryKey[] | { keys: readonly QueryKey[]; after: "success" };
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
}

export interface Change<Input = void> {
  run(input: Input): void;
  busy: boolean;
  ok: boolean;
  /** A refusal to show in place; what an alert has said is not repeated. */
  error: Error | null;
  fields: Record<string, string>;
  /** Takes away what the last call left to show. */
  clear(): void;
}

const REFUSED = ["Не получилось", "Проверьте связь"] as const;
const IDLE = { busy: false, ok: false, error: null, fields: {} };

/** A change sent to the server: one press is one call, and a refusal keeps what was typed. */
export function useChange<Input = void, Answer = unknown>(
  options: ChangeOptions<Input, Answer>,
): Change<Input> {
  const queries = useQueryClient();
  const [state, setState] = useState<Omit<Change, "run" | "clear">>(IDLE);
  const [version] = useState(options.version);
  // A state would come a draw late, and two quick taps would send twice.
  const running = useRef(false);
  const [keys] = useState(repeatKeys);

  const refresh = (succeeded: boolean) => {
    const touched = options.refresh ?? [];
    const onlyAfterSuccess = "after" in touched;
    if (onlyAfterSuccess && !succeeded) return;
    for (const queryKey of onlyAfterSuccess ? touched.keys : touched) void readAgain(queries, queryKey);
  };

  const refuse = (error: Error) => {
    const { refused = REFUSED } = options;
    const [place, fallback] = typeof refused === "object" ? refused : [refused, REFUSED[1]];
    const { fields, message } = refusalOf(error, options.fields ?? [], fallback, options.refusedAs);
    setState({ ...IDLE, fields, error: place === "here" ? inPlace(error, message) : null });
    if (typeof place === "function") place(error);
    else if (place !== "here" && message !== null) tell(place, message);
  };

  const run = async (input: Input) => {
    if (running.current) return;
    running.current = true;
    const outcome = await outcomeOf(async () => {
      const question = await options.ask?.(input);
      if (question && !(await ask(question))) return null;
      setState({ ...IDLE, busy: true });
      return { answer: await options.send(input, { version, key: keys.for(input) }) };
    });
    running.current = false;
    if (!outcome) return;
    const { failure } = outcome;
    keys.ended(failure);
    refresh(!failure);
    if (failure) refuse(failure);
    else {
      setState({ ...IDLE, ok: true });
      options.done?.(outcome.answer, input);
    }
  };

  return { ...state, run, clear: () => setState(IDLE) };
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
