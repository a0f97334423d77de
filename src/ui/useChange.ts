import { useQueryClient } from "@tanstack/react-query";
import { useLayoutEffect, useState } from "react";
import { type ChangeOptions, IDLE, presses, type Shown } from "./press";
import { useTellsSending } from "./underWay";

export type { ChangeOptions } from "./press";

export interface Change<Input = void> extends Shown {
  run(input: Input): void;
  /** Takes away what the last call left to show. */
  clear(): void;
}

/** A change sent to the server: one press is one deed, and a refusal keeps what was typed. */
export function useChange<Input = void, Answer = unknown>(
  options: ChangeOptions<Input, Answer>,
): Change<Input> {
  const queries = useQueryClient();
  const [shown, show] = useState(IDLE);
  const [{ run, clear, draw, enter }] = useState(() => presses<Input, Answer>(queries, show));
  useLayoutEffect(() => draw(options));
  useLayoutEffect(enter, [enter]);
  useTellsSending(shown.busy);
  return { ...shown, run, clear };
}
