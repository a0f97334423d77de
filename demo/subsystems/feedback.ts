/*
 * Keeps the messages that users send about problems, and takes crash reports from the app.
 * Messages of all users share one list, world.feedback, with the newest in front; reading it picks
 * out the user's own. A crash report is checked for its shape and acknowledged, and leaves nothing
 * in the list.
 */
import { randomUUID } from "node:crypto";
import { z } from "zod";
import { AppError } from "@/model/server/errors";
import type { FeedbackMessage } from "@/shell/feedback/MyFeedbackScreen";
import { checked } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";

const DAY = 86_400_000;

interface Entry extends FeedbackMessage {
  userId: string;
}

/**
 * Gives each user one answered message, so the users have to be in the world before this runs.
 */
const sample = ({ users }: World): Entry[] =>
  users.flatMap(({ id: userId }) => [
    {
      userId,
      id: randomUUID(),
      createdAt: new Date(Date.now() - 5 * DAY).toISOString(),
      message: "После замены телефона не приходили уведомления о новых заявках.",
      resolvedAt: new Date(Date.now() - 4 * DAY).toISOString(),
      reply: "Разрешите КАЛВОР работу в фоне: «Профиль» → «Открыть настройки КАЛВОР» → «Батарея».",
      request: null,
    },
  ]);

/**
 * The trim comes before the length check, so spaces around a short text don't help it reach ten
 * characters.
 */
const feedbackForm = z.object({
  message: z.string().trim().min(10, "Опишите подробнее").max(2000),
  requestId: z.string().optional(),
  screen: z.string().max(200),
  file: z.file().mime(["image/jpeg", "image/png"]).optional(),
});

/**
 * Unknown keys are refused, and stack and screen have to be sent even when there is nothing to
 * tell: as null.
 */
const crashSchema = z.strictObject({
  message: z.string().min(1).max(2000),
  stack: z.string().max(8000).nullable(),
  screen: z.string().max(200).nullable(),
  fatal: z.boolean(),
  occurredAt: z.iso.datetime(),
});

/** What users and the app itself tell the platform of problems. */
export const feedback = subsystem(sample, (routes, world) => {
  routes.get("/feedback", (c) => {
    const own = world.feedback.filter(({ userId }) => userId === c.var.user.id);
    // The owner's id serves to pick the messages and is taken off before they are sent.
    return c.json(own.map(({ userId: _, ...message }) => message));
  });

  routes.post("/feedback", async (c) => {
    const { message, requestId } = checked(feedbackForm, await c.req.parseBody());
    const request = world.requests.find(({ id }) => id === requestId);
    if (requestId && !request) throw new AppError("NOT_FOUND", "Заявка не найдена");
    // Put in front, not at the end, as the list is sent in the order it is kept.
    world.feedback.unshift({
      userId: c.var.user.id,
      id: randomUUID(),
      createdAt: new Date().toISOString(),
      message,
      resolvedAt: null,
      reply: null,
      request: request ? { id: request.id, number: request.number } : null,
    });
    return c.body(null, 204);
  });

  routes.post("/client-errors", async (c) => {
    checked(crashSchema, await c.req.json());
    return c.body(null, 204);
  });
});
