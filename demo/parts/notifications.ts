/*
 * Serves the world's notifications, an empty list at the start, with an unread count of zero.
 */
import { part } from "../part";

const sample = (): object[] => [];

export const notifications = part(sample, (routes, world) => {
  routes.get("/notifications", (c) => c.json({ items: world.notifications, unreadCount: 0 }));
});
