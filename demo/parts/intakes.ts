import type { Intake } from "@/model/requests/intakes";
import { part } from "../part";

const sample = (): Intake[] => [];

/** Breakdown messages from the public forms. */
export const intakes = part(sample, (routes, world) => {
  routes.get("/intakes", (c) => c.json(world.intakes));
});
