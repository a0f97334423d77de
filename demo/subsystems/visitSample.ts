/*
 * Supplies sample warranty visits in two stages: one that is still waiting for an answer and one
 * whose crew has already handed in a report. `sampleVisits` finds the requests by title, so the
 * world's requests have to exist before it runs. Times are offsets from the moment of the call,
 * which keeps the samples current whenever the demo starts.
 */
import type { World } from "../world";
import type { SampleRequest } from "./requestSample";
import { newVisit, type VisitRecord } from "./visitRecords";
import { WARRANTY_REPAIRS } from "./warrantySample";

/**
 * Without `as const`, `type` and `status` would widen to plain strings.
 */
const repair = { type: "WARRANTY", status: "DRAFT", machine: "Э-14" } as const;

const failed = (failedUnit: string) => ({
  failedUnit,
  failureCause: null,
  failedPartSerial: null,
  failedPartBatch: null,
  failedPartNumber: null,
  verdict: null,
  comment: null,
});

/** Repairs for which a service makes a trip under the maker's warranty. */
export const VISITED_REPAIRS = {
  /** The factory has the claim; nobody has proposed a visit yet. */
  valve: {
    ...repair,
    title: "Клинит гидрораспределитель",
    description: "Золотник ковша остаётся в крайнем положении, пока масло не прогреется.",
    due: 90,
    age: 700,
    claim: failed("Гидрораспределитель"),
  },
  /** The fleet has to answer. */
  bearing: {
    ...repair,
    title: "Люфт опорного подшипника",
    description: "Платформа качается при остановке поворота, зазор около четырёх миллиметров.",
    due: 70,
    age: 710,
  },
} satisfies Record<string, SampleRequest>;

const HOUR = 3_600_000;

/**
 * A title has to match its request exactly, since it is the only link between the two.
 */
export function sampleVisits({ requests }: World): VisitRecord[] {
  const at = (hours: number) => new Date(Date.now() + hours * HOUR).toISOString();
  const visit = ({ title }: SampleRequest, hours: number, work: string) =>
    newVisit(requests.find((request) => request.title === title)!, {
      startsAt: at(hours),
      work,
      crewRequested: true,
    });
  // Starts in 70 hours, so the answer is due 24 hours from now, the earlier of the two limits.
  const proposed = visit(VISITED_REPAIRS.bearing, 70, "Замер зазора, замена опорного подшипника");
  // This attempt was withdrawn 50 hours before it was to start.
  proposed.previousAttempts.push({
    startsAt: at(20),
    withdrawnAt: at(-30),
    work: "Замер зазора опорного подшипника",
  });
  // The report is there but not published, so the visit waits for the service although its request
  // is CLOSED.
  const reported = visit(WARRANTY_REPAIRS.travel, -60, "Замена гидромотора хода");
  Object.assign(reported, {
    answers: {
      FLEET: { decision: "APPROVE", allowsCrew: true, note: "Пропуск оформим" },
      FACTORY: { decision: "APPROVE", allowsCrew: true, note: "" },
    },
    report: {
      version: at(-50),
      body: "Гидромотор заменён, контур промыт. Проверили ход под нагрузкой в обе стороны.",
      hours: 6.5,
      engineHours: 6418,
      photoIds: requests
        .find(({ title }) => title === WARRANTY_REPAIRS.travel.title)!
        .photos.slice(0, 3)
        .map(({ id }) => id),
    },
  });
  return [proposed, reported];
}
