import type { Hono } from "hono";
import type { Env } from "./http";
import type { World } from "./world";

type Calls = (routes: Hono<Env>, world: World) => void;

/**
 * One subsystem of the demo server: its data, which begin as the sample, and its calls below /api/v1, for users who
 * are signed in. The data of every subsystem stand in the world under the subsystem's name.
 *
 * To add one, copy `subsystems/clients.ts`, name it in `subsystems.ts`, and call it in a short test next to it.
 */
export function subsystem<D extends object>(data: (world: World) => D, calls: Calls = () => {}) {
  return { data, calls };
}
