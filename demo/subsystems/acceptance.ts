/*
 * Lets a dispatcher return lines of a request's act with remarks, the engineer answer them, and
 * the dispatcher confirm or reopen each answer. linesOf supplies the act's lines, from reports and
 * from further visits alike. A return stores a copy of those lines beside the remarks, and
 * reviewsFor compares that copy with the present lines and works out who may reply or decide.
 * Returning and reopening also pass through takeStep, because they concern the request as well as
 * its remarks.
 */
import { randomUUID } from "node:crypto";
import { z } from "zod";
import { controlKey, requestControlSteps } from "@/model/requests/controlSteps";
import { completeSchema } from "@/model/requests/reportBodies";
import { measurementNumber, outsideTolerance, type Tolerance } from "@/model/requests/tolerances";
import { AppError } from "@/model/server/errors";
import { acceptanceReviewChanges, visitRemarkStatus } from "@/requests/acceptance/reviewRules";
import type {
  AcceptanceLine,
  AcceptanceRemark,
  AcceptanceReviewList,
  AcceptanceReviewQueueItem,
} from "@/requests/acceptance/reviews";
import { bodyOf, checked, notFound } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { RequestRecord } from "./requestRecords";
import { canSee, companyRequest, detailFor, visibleRequest } from "./requestRules";
import { takeStep } from "./requestSteps";
import type { Person } from "./users";

/**
 * The number and its tolerance stay beside the shown text, so that a repeated measurement can be
 * judged by the same limits.
 */
type Line = AcceptanceLine & { measurement?: { value: number; tolerance: Tolerance } };
/**
 * The omitted fields depend on the present lines and on who is asking, so reviewsFor adds them for
 * each answer and they aren't stored.
 */
type Remark = Omit<AcceptanceRemark, "current" | "canReply" | "canDecide">;

interface Review {
  id: string;
  requestId: string;
  createdAt: string;
  remarks: Remark[];
  /** The act as it was when the works were returned. */
  before: Line[];
}

const sample = () => ({
  /** The latest first. */
  reviews: [] as Review[],
  /** What was measured for each request. */
  lines: new Map<string, Line[]>(),
  photos: new Map<string, File>(),
});

const identified = (lines: readonly Line[]) => lines.map((line) => ({ ...line, identity: line.key }));

/** What an engineer has measured on a further trip. */
const visitLines = ({ visits }: World, id: string): Line[] =>
  visits
    .filter(({ requestId }) => requestId === id)
    .flatMap(({ id: visitId, handover }) =>
      (handover?.checkResults ?? []).flatMap(({ measurement }, place) => {
        // Results without a measurement are dropped only after counting, so place still matches
        // the checklist. If only the second check of a visit was measured, its key ends in :1.
        if (!measurement) return [];
        const label = `Повторный выезд: ${handover?.checklist?.[place]?.label ?? "замер"}`;
        return [{ key: `visit:${visitId}:${place}`, label, value: measurement, outsideTolerance: false }];
      }),
    );

/**
 * Joins stored lines with those from visits and stores the result. A visit line that is already
 * stored wins, otherwise the next read would undo a value changed by a reply. The returned lines
 * are the stored objects themselves, which lets the reply call edit them in place.
 */
function linesOf(world: World, requestId: string): Line[] {
  const known = world.acceptance.lines.get(requestId) ?? [];
  const added = visitLines(world, requestId).filter(({ key }) => !known.some((line) => line.key === key));
  const lines = [...known, ...added];
  world.acceptance.lines.set(requestId, lines);
  return lines;
}

/** The measurements of a report become lines of the act, in place of an earlier report's. */
export function noteMeasured(world: World, request: RequestRecord, body: unknown): void {
  const { controlResults = [] } = completeSchema.parse(body);
  const steps = requestControlSteps(request.workTypes);
  const measured = controlResults.flatMap((result): Line[] => {
    const value = measurementNumber(result.measurement);
    const key = controlKey(result);
    const tolerance = steps.find((step) => controlKey(step) === key)?.tolerance;
    // No measurement, no line. Text that isn't a number, or a step without a tolerance, gives a
    // line as written that isn't marked as outside.
    if (!result.measurement) return [];
    const line = { key: `control:${key}`, label: result.step, value: result.measurement };
    if (value === null || !tolerance) return [{ ...line, outsideTolerance: false }];
    const outside = outsideTolerance(value, tolerance);
    // The unit is added for show: 23,8 with the unit В reads «23,8 В». The parsed number is kept
    // apart in measurement.
    const shown = `${result.measurement} ${tolerance.unit}`;
    return [{ ...line, value: shown, outsideTolerance: outside, measurement: { value, tolerance } }];
  });
  // Drops all earlier control lines, even those that the new report no longer has, and keeps the
  // lines from visits.
  const others = linesOf(world, request.id).filter(({ key }) => !key.startsWith("control:"));
  world.acceptance.lines.set(request.id, [...others, ...measured]);
}

function reviewsFor(world: World, user: Person, request: RequestRecord): AcceptanceReviewList {
  const lines = linesOf(world, request.id);
  // Whoever may return the request at this moment may also judge the answers.
  const judges = detailFor(user, request).availableTransitions.includes("RETURN");
  // Replies are open to the assigned engineer alone, and only while the request is ON_OBJECT.
  // Handing the works in closes them.
  const answers = request.assignedTo?.id === user.id && request.status === "ON_OBJECT";
  return {
    lines,
    reviews: world.acceptance.reviews
      .filter(({ requestId }) => requestId === request.id)
      .map(({ id, createdAt, remarks, before }, index) => ({
        id,
        createdAt,
        changes: acceptanceReviewChanges(identified(before), identified(lines)),
        remarks: remarks.map((remark) => {
          // The line may be gone from the act, and current is then undefined.
          const current = lines.find(({ key }) => key === remark.key);
          // Reviews are stored newest first, so index 0 after the filter is the latest one of this
          // request. Remarks of older reviews can be read but no longer answered or decided.
          const isOpen = index === 0 && visitRemarkStatus(remark) !== "CONFIRMED";
          return {
            ...remark,
            current: current && { value: current.value },
            canReply: answers && isOpen,
            canDecide: judges && isOpen,
          };
        }),
      })),
  };
}

/**
 * Trimmed before it is measured, so two letters among spaces still count as 2 and fail.
 */
const note = z.string().trim().min(3, "Напишите подробнее").max(700);
const remarksSchema = z
  .array(
    z.object({
      key: z.string(),
      note,
      photoIndex: z.int().min(0).optional(),
      visitEvidence: z.enum(["PHOTO", "MEASUREMENT"]).optional(),
      requiresRemeasurement: z.literal(true).optional(),
    }),
  )
  .min(1)
  .max(20);
/**
 * These are form fields, so the repeated measurement arrives as text and the handler turns it into
 * a number.
 */
const replySchema = z.object({
  key: z.string(),
  note,
  visitMeasurement: z.string().trim().min(1).max(100).optional(),
  remeasurement: z.string().optional(),
  file: z.file().optional(),
});
/**
 * Reopening needs a note that says why, confirming doesn't.
 */
const decisionsSchema = z.object({
  decisions: z
    .array(
      z.discriminatedUnion("status", [
        z.object({ status: z.literal("CONFIRMED"), key: z.string() }),
        z.object({ status: z.literal("REOPENED"), key: z.string(), note }),
      ]),
    )
    .min(1),
});

/** The lines that were returned with remarks, and what has become of them. */
export const acceptance = subsystem(sample, (routes, world) => {
  // Returns an object to spread, so that without a file no photoId key appears.
  const keepPhoto = (file: File | undefined) => {
    if (!file) return {};
    const photoId = randomUUID();
    world.acceptance.photos.set(photoId, file);
    return { photoId };
  };
  // Returns the stored remark itself, which callers then change in place. An unknown review and an
  // unknown key end in the same error.
  const remarkOf = (reviewId: string | undefined, key: string): Remark => {
    const review = world.acceptance.reviews.find(({ id }) => id === reviewId);
    const remark = review?.remarks.find((known) => known.key === key);
    if (!remark) throw notFound("Замечание не найдено");
    return remark;
  };
  const now = () => new Date().toISOString();

  routes.get("/requests/acceptance-review/queue", (c) => {
    const { user } = c.var;
    const items = world.requests
      .filter((request) => canSee(user, request))
      .flatMap((request): AcceptanceReviewQueueItem[] => {
        // A request without reviews leaves latest undefined and adds nothing to the queue.
        const [latest] = reviewsFor(world, user, request).reviews;
        // The code below reads response without a check, so it relies on TO_REVIEW being given
        // only to remarks that have an answer.
        return (latest?.remarks ?? [])
          .filter((remark) => remark.canDecide && visitRemarkStatus(remark) === "TO_REVIEW")
          .map(({ key, label, response }) => ({
            reviewId: latest!.id,
            key,
            requestId: request.id,
            number: request.number,
            title: request.title,
            label,
            period: "TODAY",
            answeredAt: response!.at,
            hasPhoto: !!response!.photoId,
            hasMeasurement: !!(response!.visitMeasurement ?? response!.remeasurement),
          }));
      });
    return c.json(items);
  });

  routes.get("/requests/:id/acceptance-reviews", (c) =>
    c.json(reviewsFor(world, c.var.user, visibleRequest(world, c))),
  );

  routes.get("/requests/:id/acceptance-reviews/photos/:photoId", (c) => {
    visibleRequest(world, c);
    // An id without a stored file gets the shared sample picture and not an error.
    const file = world.acceptance.photos.get(c.req.param("photoId")) ?? SAMPLE_PICTURE;
    return new Response(file, { headers: { "Content-Type": file.type } });
  });

  routes.post("/requests/:id/acceptance-reviews", async (c) => {
    const form = await c.req.parseBody({ all: true });
    // The form carries the remarks as one JSON text, so they are parsed before the schema sees
    // them.
    const remarks = checked(remarksSchema, JSON.parse(String(form.remarks)));
    // One file arrives alone, several arrive as an array, and none leaves the field undefined.
    // Wrapping and flattening turns each case into a list, and text values are dropped.
    const files = [form.files ?? []].flat().filter((file) => file instanceof File);
    const { user } = c.var;
    const request = companyRequest(world, c);
    // Must be a deep copy. Replies edit the line objects in place, and with shared objects the old
    // state would change along with them, so no difference could be shown.
    const before = structuredClone(linesOf(world, request.id));
    const moment = { request, user, users: world.users, now: now() };
    // Runs before the review is added, so if the step throws, no review is stored.
    takeStep("return", moment, { returnReason: form.returnReason }, c.req.header("If-Match"));
    // Put in front, because reviewsFor and the queue take a request's first review for the latest.
    world.acceptance.reviews.unshift({
      id: randomUUID(),
      requestId: request.id,
      createdAt: moment.now,
      before,
      remarks: remarks.map(({ photoIndex, ...remark }) => {
        const line = before.find(({ key }) => key === remark.key);
        if (!line) throw notFound("Строки больше нет в акте");
        const { label, value, measurement } = line;
        // An index beyond the sent files gives undefined, and the remark is then stored without a
        // photo.
        const photo = keepPhoto(photoIndex === undefined ? undefined : files[photoIndex]);
        // Label and value are copied, so the remark still shows what was objected to after the
        // line has changed.
        return { ...remark, ...photo, identity: line.key, label, value, measurement };
      }),
    });
    return c.json(reviewsFor(world, user, request), 201);
  });

  routes.patch("/requests/:id/acceptance-reviews/:reviewId/reply", async (c) => {
    const reply = checked(replySchema, await c.req.parseBody());
    const request = visibleRequest(world, c);
    const remark = remarkOf(c.req.param("reviewId"), reply.key);
    const line = linesOf(world, request.id).find(({ key }) => key === reply.key);
    const value = measurementNumber(reply.remeasurement);
    if (remark.requiresRemeasurement && value === null) {
      throw new AppError("VALIDATION_ERROR", "Укажите повторный замер");
    }
    const { tolerance } = remark.measurement ?? {};
    // The number is judged by the tolerance copied into the remark at the return. Without one
    // there is nothing to compare it with, and remeasurement stays undefined.
    const remeasurement =
      value === null || !tolerance
        ? undefined
        : { value, outsideTolerance: outsideTolerance(value, tolerance) };
    // A new answer replaces the earlier one as a whole, except for its photo, which stays unless
    // another file is sent.
    remark.response = {
      note: reply.note,
      at: now(),
      visitMeasurement: reply.visitMeasurement,
      remeasurement,
      ...(reply.file ? keepPhoto(reply.file) : { photoId: remark.response?.photoId }),
    };
    if (line && reply.visitMeasurement) line.value = reply.visitMeasurement;
    // Comes after the plain value on purpose: when a reply holds both, the repeated measurement
    // wins. It is also the only one that updates outsideTolerance.
    if (line && remeasurement) {
      line.value = `${remeasurement.value} ${tolerance!.unit}`;
      line.outsideTolerance = remeasurement.outsideTolerance;
    }
    return c.json(reviewsFor(world, c.var.user, request));
  });

  routes.patch("/requests/:id/acceptance-reviews/:reviewId/decision", async (c) => {
    const { decisions } = await bodyOf(c, decisionsSchema);
    const { user } = c.var;
    const request = companyRequest(world, c);
    const moment = { request, user, users: world.users, now: now() };
    // The notes are gathered first, so that several reopened remarks cause a single return. Notes
    // «a» and «b» give the reason «Замечания к акту: a; b».
    const reopened = decisions.flatMap((decision) => (decision.status === "REOPENED" ? [decision.note] : []));
    // Confirming alone takes no step, so the request stays where it is.
    if (reopened.length > 0) {
      const returnReason = `Замечания к акту: ${reopened.join("; ")}`;
      takeStep("return", moment, { returnReason }, c.req.header("If-Match"));
    }
    for (const decision of decisions) {
      const remark = remarkOf(c.req.param("reviewId"), decision.key);
      // The spread comes after the default note, so a reopening's own note replaces it. A later
      // decision overwrites the earlier one.
      remark.decision = { note: "", ...decision, at: now() };
    }
    return c.json(reviewsFor(world, user, request));
  });
});
