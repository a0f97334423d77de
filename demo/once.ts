import type { Context } from "hono";
import type { Env } from "./http";
import type { World } from "./world";

/** Marks an answer that was given before: its change was not made again. */
export const REPEATED = "Idempotency-Replayed";

/** Does the work of a call at its first delivery; a later one with the same key gets the first answer. */
export async function once(
  world: World,
  c: Context<Env>,
  key: string,
  work: () => Promise<Response>,
): Promise<Response> {
  const owned = `${c.var.user.id} ${key}`;
  const known = world.answers.get(owned);
  if (known) {
    const again = new Response(known.clone().body, known);
    again.headers.set(REPEATED, "true");
    return again;
  }
  const answer = await work();
  if (answer.ok) world.answers.set(owned, answer.clone());
  return answer;
}
