import { type QueryKey, useQueryClient } from "@tanstack/react-query";
import { useRef, useState } from "react";
import { ApiError, isTemporaryError } from "@/core/errors";
import { ask, tell } from "@/device/dialogs";
import type { Question } from "@/device/dialogType";
import { newIdempotencyKey } from "@/model/ids";
import { fieldErrors } from "./fieldErrors";

interface SendContext {
  /** The record's version that the form was opened with. */
  version: string | undefined;
  /** Stays the same while the same input is sent again after a lost answer. */
  key: string;
}

export interface ChangeOptions<Input, Answer> {
  /** A question to answer before anything is sent; false: there is nothing to ask. */
  ask?(input: Input): Question | false;
  send(input: Input, context: SendContext): Promise<Answer>;
  /** The version of the record on screen. The one of the first draw is kept until the form is opened anew. */
  version?: string;
  /** Key prefixes of what the change touches, read again after the call. */
  refresh?: readonly QueryKey[] | { keys: readonly QueryKey[]; after: "success" };
  done?(answer: Answer, input: Input): void;
  /**
   * Title and fallback text of the alert after a refusal, "here" when the form shows it in place, or what else
   * happens then.
   */
  refused?: readonly [title: string, fallback: string] | "here" | ((failure: Error) => void);
  /** Names of the fields on the form: their errors go under them. */
  fields?: readonly string[];
}

export interface Change<Input = void> {
  run(input: Input): void;
  busy: boolean;
  ok: boolean;
  error: Error | null;
  fields: Record<string, string>;
}

const REFUSED = ["Не получилось", "Проверьте связь"] as const;
const IDLE = { busy: false, ok: false, error: null, fields: {} };

/** A change sent to the server: one press is one call, and a refusal keeps what was typed. */
export function useChange<Input = void, Answer = unknown>(
  options: ChangeOptions<Input, Answer>,
): Change<Input> {
  const queries = useQueryClient();
  const [state, setState] = useState<Omit<Change, "run">>(IDLE);
  const [version] = useState(options.version);
  // A state would come a draw late, and two quick taps would send twice.
  const running = useRef(false);
  const lastKey = useRef({ input: "", key: "" });

  const keyFor = (input: Input) => {
    const text = JSON.stringify(input) ?? "";
    if (!lastKey.current.key || lastKey.current.input !== text) {
      lastKey.current = { input: text, key: newIdempotencyKey() };
    }
    return lastKey.current.key;
  };

  const refresh = (succeeded: boolean) => {
    const touched = options.refresh ?? [];
    const always = !("after" in touched);
    const keys = always ? touched : touched.keys;
    if (!always && !succeeded) return;
    for (const queryKey of keys) queries.invalidateQueries({ queryKey }).catch(() => {});
  };

  const refuse = (error: Error) => {
    const refusals = Object.entries(error instanceof ApiError ? fieldErrors(error.details) : {});
    const named = refusals.filter(([field]) => options.fields?.includes(field));
    const others = refusals.filter(([field]) => !options.fields?.includes(field)).map(([, text]) => text);
    const allNamed = named.length > 0 && others.length === 0;
    setState({ ...IDLE, error: allNamed ? null : error, fields: Object.fromEntries(named) });
    const { refused = REFUSED } = options;
    if (typeof refused === "function") refused(error);
    if (refused === "here" || typeof refused === "function" || allNamed) return;
    const [title, fallback] = refused;
    const message = error instanceof ApiError ? error.message : fallback;
    tell(title, others.length > 0 ? others.join("\n") : message);
  };

  const run = async (input: Input) => {
    if (running.current) return;
    running.current = true;
    const outcome = await outcomeOf(async () => {
      const question = options.ask?.(input);
      if (question && !(await ask(question))) return null;
      setState({ ...IDLE, busy: true });
      return { answer: await options.send(input, { version, key: keyFor(input) }) };
    });
    running.current = false;
    if (!outcome) return;
    const { failure } = outcome;
    // After a lost answer the same input goes again under the same key.
    if (!failure || !isTemporaryError(failure)) lastKey.current = { input: "", key: "" };
    refresh(!failure);
    if (failure) refuse(failure);
    else {
      setState({ ...IDLE, ok: true });
      options.done?.(outcome.answer, input);
    }
  };

  return { ...state, run };
}

type Outcome<Answer> = { answer: Answer; failure?: undefined } | { failure: Error } | null;

async function outcomeOf<Answer>(work: () => Promise<{ answer: Answer } | null>): Promise<Outcome<Answer>> {
  try {
    return await work();
  } catch (failure) {
    return { failure: failure instanceof Error ? failure : new Error(String(failure)) };
  }
}
