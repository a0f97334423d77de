import type { QueryClient } from "@tanstack/react-query";
import { isTemporaryError } from "@/core/errors";
import type { NewRequestBody, RequestDraft } from "./newRequestRules";

// The server may have made a request whose answer was lost. Whoever fills the wizard in again would make a second one,
// so what was sent is kept beside the requests themselves: it outlives a restart, and goes with the sign-in.

const TRIES = ["requests", "unanswered"];

/** What was sent with one key, and has had no answer. */
export interface Try {
  key: string;
  bodies: readonly NewRequestBody[];
  /** The customer's message that the request was to be made from. */
  intakeId: string | null;
}

export const unansweredTries = (queries: QueryClient): readonly Try[] => queries.getQueryData(TRIES) ?? [];

const keep = (queries: QueryClient, tries: readonly Try[]) => queries.setQueryData(TRIES, tries);

const isFor = ({ bodies }: Try, machineId: string) =>
  bodies.some(({ equipmentId }) => equipmentId === machineId);

/** Sends a new request, with what went out under its key before, and keeps it until there is an answer. */
export async function trying<Answer>(
  queries: QueryClient,
  { key, body, intakeId }: Pick<Try, "key" | "intakeId"> & { body: NewRequestBody },
  send: (earlier: readonly NewRequestBody[]) => Promise<Answer>,
): Promise<Answer> {
  const others = () => unansweredTries(queries).filter((one) => one.key !== key);
  const known = unansweredTries(queries).find((one) => one.key === key);
  const earlier = known?.bodies ?? [];
  keep(queries, [
    ...others(),
    { key, bodies: [...earlier, body], intakeId: intakeId ?? known?.intakeId ?? null },
  ]);
  try {
    const answer = await send(earlier);
    keep(
      queries,
      others().filter((one) => !isFor(one, body.equipmentId)),
    );
    return answer;
  } catch (failure) {
    // What the server has refused it has not made.
    if (!isTemporaryError(failure)) keep(queries, known ? [...others(), known] : others());
    throw failure;
  }
}

/**
 * The earlier try that a request for this machine may repeat, with what its user has said of it so far. From one
 * message of a customer it is always the same request, and nobody is asked.
 */
export function earlierTry(
  tries: readonly Try[],
  { machine, intake, earlier }: Pick<RequestDraft, "machine" | "intake" | "earlier">,
  ownKey: string,
): RequestDraft["earlier"] {
  const ofIntake = intake && tries.findLast(({ intakeId }) => intakeId === intake.id);
  if (ofIntake) return ofIntake.key === ownKey ? null : { key: ofIntake.key, isSame: true, isAsked: false };
  const found = machine && tries.findLast((one) => one.key !== ownKey && isFor(one, machine.id));
  if (!found) return null;
  return found.key === earlier?.key ? earlier : { key: found.key, isSame: null, isAsked: true };
}
