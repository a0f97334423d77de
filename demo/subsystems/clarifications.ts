/*
 * Keeps the questions that a request's customer is asked, with their answers, photos and reviews.
 * A stored question holds plain facts, and threadFor works out what the current user may do with
 * it at each call. Routes that change something end by returning the whole thread, so the caller
 * gets fresh flags along with the change. The time of an answer doubles as its version: answering
 * sets it, returning the answer clears it, and a review or return can name the version it was
 * based on.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import {
  clarificationDueSchema,
  clarificationReturnSchema,
  clarificationReviewSchema,
  requestClarificationAnswerSchema,
  requestClarificationCreateSchema,
} from "@/model/requests/clarificationBodies";
import {
  type ClarificationThread,
  clarificationTemplate,
  clarificationTextAnswer,
  type RequestClarification,
} from "@/model/requests/clarifications";
import { STATUS_META } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import { bodyOf, checked, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { RequestRecord } from "./requestRecords";
import { assertMay, may, visibleRequest } from "./requestRules";
import type { Person } from "./users";

/**
 * The omitted fields depend on who is looking or on the request's status, so they are derived and
 * not stored. The photo is kept as a file and never goes into the JSON.
 */
type Question = Omit<
  RequestClarification,
  "waiting" | "canAnswer" | "canManage" | "canReview" | "hasPhoto" | "textAnswer"
> & { requestId: string; photo: File | null };

function threadFor(
  questions: readonly Question[],
  request: RequestRecord,
  user: Person,
): ClarificationThread {
  // Once the request reaches a terminal status, nothing waits any more and nobody can ask, answer
  // or manage, but the questions stay readable.
  const isOpen = !STATUS_META[request.status].terminal;
  const asks = may(user, "request:assign");
  return {
    canAsk: asks && isOpen,
    template: clarificationTemplate(request.type),
    items: questions
      .filter(({ requestId }) => requestId === request.id)
      .map(({ requestId: _, photo, ...question }) => {
        // An unanswered question on an open request waits. Answering it ends that, and returning
        // the answer makes it wait again, because the return sets answeredAt back to null.
        const waiting = isOpen && !question.answeredAt;
        return {
          ...question,
          waiting,
          hasPhoto: !!photo,
          // Whoever reported the fault knows the machine.
          canAnswer: waiting && request.createdBy.id === user.id && !asks,
          canManage: asks && isOpen,
          canReview: asks && isOpen,
          textAnswer: clarificationTextAnswer(question.question),
        };
      }),
  };
}

const BASE = "/requests/:id/clarifications";

/** The questions to a request's customer, and their answers. */
export const clarifications = subsystem(
  () => [] as Question[],
  (routes, world) => {
    const thread = (c: Context<Env>) =>
      c.json(threadFor(world.clarifications, visibleRequest(world, c), c.var.user));
    // Both ids must match, so a question's id under another request's path is not found. The
    // request is looked up first, which puts its visibility check before any question is read.
    const questionOf = (c: Context<Env>): Question => {
      const { id } = visibleRequest(world, c);
      const found = world.clarifications.find(
        (question) => question.requestId === id && question.id === c.req.param("itemId"),
      );
      if (!found) throw notFound("Вопрос удалён");
      return found;
    };
    // The check is skipped when the caller sends no version. Otherwise the version must equal the
    // stored answer time, so one taken before a new answer, or before a return, is refused.
    const assertSeen = ({ answeredAt }: Question, version: string | undefined) => {
      if (version && version !== answeredAt) {
        throw new AppError("STALE_VERSION", "Ответ изменили, пока вы его смотрели");
      }
    };
    const now = () => new Date().toISOString();

    routes.get(BASE, thread);

    routes.post(BASE, async (c) => {
      assertMay(c.var.user, "request:assign");
      const { id: requestId } = visibleRequest(world, c);
      const body = await bodyOf(c, requestClarificationCreateSchema);
      // The body holds either a list of questions or a single one. Wrapping the single one in an
      // array lets one loop store both forms, and a missing deadline becomes null.
      for (const { question, photoRequired, dueAt = null } of "questions" in body ? body.questions : [body]) {
        world.clarifications.push({
          id: randomUUID(),
          requestId,
          question,
          photoRequired,
          dueAt,
          answeredAt: null,
          reviewedAt: null,
          returnReason: null,
          answer: null,
          remindedAt: null,
          photo: null,
        });
      }
      return thread(c);
    });

    routes.post(`${BASE}/:itemId/remind`, (c) => {
      questionOf(c).remindedAt = now();
      return thread(c);
    });

    routes.post(`${BASE}/:itemId/review`, async (c) => {
      const { answerVersion } = await bodyOf(c, clarificationReviewSchema);
      // The question is fetched after the body has been awaited. From here to the change nothing
      // waits, so no other call can replace the answer between the version check and the write.
      const question = questionOf(c);
      assertSeen(question, answerVersion);
      question.reviewedAt = now();
      return thread(c);
    });

    routes.post(`${BASE}/:itemId/return`, async (c) => {
      const { answerVersion, reason } = await bodyOf(c, clarificationReturnSchema);
      const question = questionOf(c);
      assertSeen(question, answerVersion);
      // The answer and its photo are dropped along with the time, and the reason stays for the
      // customer to see until the next answer clears it.
      Object.assign(question, { answeredAt: null, answer: null, photo: null, returnReason: reason });
      return thread(c);
    });

    routes.patch(`${BASE}/:itemId/deadline`, async (c) => {
      const { dueAt } = await bodyOf(c, clarificationDueSchema);
      questionOf(c).dueAt = dueAt;
      return thread(c);
    });

    routes.patch(`${BASE}/:itemId/answer`, async (c) => {
      // The answer comes as a form and not as JSON because it may carry a file. The text still
      // goes through a schema.
      const form = await c.req.parseBody();
      const { answer } = checked(requestClarificationAnswerSchema, form);
      // A form field can also be plain text, so anything but a real file counts as no photo.
      const photo = form.file instanceof File ? form.file : null;
      const question = questionOf(c);
      if (question.photoRequired && !photo) throw new AppError("VALIDATION_ERROR", "Приложите фото");
      // An empty text is stored as null. The photo is replaced too: a new answer without one
      // removes the earlier photo. The new time becomes the version that a reviewer has to match.
      Object.assign(question, { answer: answer || null, photo, answeredAt: now(), returnReason: null });
      return thread(c);
    });

    routes.get(`${BASE}/:itemId/photo`, (c) => {
      const { photo } = questionOf(c);
      if (!photo) throw notFound("Фото удалено");
      return new Response(photo, { headers: { "Content-Type": photo.type } });
    });
  },
);
