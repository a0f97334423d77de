/*
 * Keeps each user's notifications and mute settings in memory and serves them with a fixed shift
 * digest. Items carry the owner's `userId`, which the handlers match against the signed-in user
 * and remove before answering. An item may be dated ahead, and the feed leaves it out until that
 * time comes. Settings are stored as sent and joined with the list of kinds when read.
 */
import { randomUUID } from "node:crypto";
import { z } from "zod";
import {
  mePushTokenDeleteSchema,
  mePushTokenSchema,
  notificationFeedQuerySchema,
} from "@/model/account/accountBodies";
import type { NotificationItem } from "@/model/notifications/notifications";
import type { NotificationSettings, ShiftDigest } from "@/shell/notifications/notificationQueries";
import { bodyOf, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { Person } from "./users";

const MINUTE_MS = 60_000;
/**
 * A negative count gives a time ahead: `ago(-2)` is two minutes from now.
 */
const ago = (minutes: number) => new Date(Date.now() - minutes * MINUTE_MS).toISOString();

/** What can be muted. */
const KINDS = [
  { code: "N106", label: "План на день", hint: "Утром — выезды и сроки дня" },
  { code: "N85", label: "Итоги месяца", hint: "Заявки и нормо-часы за прошлый месяц" },
  { code: "N64", label: "Подходит срок ТО", hint: "За неделю до планового обслуживания" },
] as const;

const settingsSchema = z.strictObject({
  muted: z.array(z.enum(KINDS.map(({ code }) => code))),
  shiftDigestHour: z.int().min(0).max(23).nullable().optional(),
});

const sample = () => ({
  items: [] as (NotificationItem & { userId: string })[],
  /** What users have set, by their ids. */
  settings: new Map<string, z.output<typeof settingsSchema>>(),
});

/**
 * Built anew on each call, so the entries keep their age: the first is four hours old whenever it
 * is read.
 */
const digest = (): ShiftDigest => ({
  summary: { createdAt: ago(90) },
  items: [
    {
      id: "digest-1",
      code: "N52",
      title: "Пришли цены на запчасти",
      body: "Два поставщика ответили на запрос",
      createdAt: ago(240),
      readAt: null,
    },
    {
      id: "digest-2",
      code: "N108",
      title: "Скоро истечёт допуск",
      body: "Обновите документ в своём профиле",
      createdAt: ago(180),
      readAt: null,
    },
  ],
});

export const notifications = subsystem(sample, (routes, world) => {
  const { notifications } = world;
  const settingsOf = ({ id }: Person): NotificationSettings => {
    // A user who has saved nothing has no kind muted and no digest hour.
    const { muted, shiftDigestHour = null } = notifications.settings.get(id) ?? { muted: [] };
    const items = KINDS.map((kind) => ({ ...kind, muted: muted.includes(kind.code) }));
    return { items, shiftDigestHour };
  };

  routes.get("/notifications", (c) => {
    queryOf(c, notificationFeedQuerySchema);
    const now = new Date().toISOString();
    // Both times come from `toISOString`, so comparing them as text orders them by time. This also
    // holds back items dated ahead, and the unread count below leaves them out too.
    const own = notifications.items.filter(
      ({ userId, createdAt }) => userId === c.var.user.id && createdAt <= now,
    );
    const unreadCount = own.filter(({ readAt }) => !readAt).length;
    return c.json({ items: own.map(({ userId: _, ...item }) => item), unreadCount });
  });

  routes.post("/notifications/test", (c) => {
    // Dated two minutes ahead, so the feed hides it at first: sent at 12:00, it shows from 12:02.
    notifications.items.unshift({
      userId: c.var.user.id,
      id: randomUUID(),
      code: "N0",
      title: "Проверка уведомлений",
      body: "Уведомления о заявках будут приходить на этот телефон",
      createdAt: ago(-2),
      readAt: null,
    });
    return c.body(null, 204);
  });

  routes.post("/notifications/:id/read", (c) => {
    const { user } = c.var;
    const read = notifications.items.find(({ id, userId }) => id === c.req.param("id") && userId === user.id);
    // A second reading keeps the first time. An unknown id, or one of another user, changes
    // nothing and still gets 204.
    if (read) read.readAt ??= new Date().toISOString();
    return c.body(null, 204);
  });

  routes.get("/notifications/settings", (c) => c.json(settingsOf(c.var.user)));
  routes.put("/notifications/settings", async (c) => {
    const { user } = c.var;
    const change = await bodyOf(c, settingsSchema);
    // A body without `shiftDigestHour` keeps the stored hour, while an explicit null clears it.
    // `muted` is required, so it replaces the former list whole.
    notifications.settings.set(user.id, { ...notifications.settings.get(user.id), ...change });
    return c.json(settingsOf(user));
  });

  routes.get("/notifications/shift-digest", (c) => c.json(digest()));
  routes.get("/notifications/shift-digest/:id", (c) => c.json(digest()));

  routes.post("/me/push-token", async (c) => {
    await bodyOf(c, mePushTokenSchema);
    return c.body(null, 204);
  });
  routes.delete("/me/push-token", (c) => {
    queryOf(c, mePushTokenDeleteSchema);
    return c.body(null, 204);
  });
});
