/*
 * Keeps each user's saved filters in a map by user id, and lists, adds, pins and deletes them. One
 * PUT serves both adding and pinning, told apart by whether the command has a viewId. Changes
 * write a new array into the map instead of altering the old one.
 */
import { randomUUID } from "node:crypto";
import { saveRequestViewCommand } from "@/model/requests/savedViewRules";
import { REQUEST_VIEW_LIMIT, type SavedRequestView } from "@/model/requests/savedViews";
import { AppError } from "@/model/server/errors";
import { bodyOf, notFound } from "../http";
import { subsystem } from "../subsystem";

const sample = () => new Map<string, SavedRequestView[]>();

/** The users' own filters over the requests, by the user's id. */
export const savedViews = subsystem(sample, (routes, world) => {
  const viewsOf = (userId: string) => world.savedViews.get(userId) ?? [];

  routes.get("/requests/saved-views", (c) => c.json(viewsOf(c.var.user.id)));

  routes.put("/requests/saved-views", async (c) => {
    const command = await bodyOf(c, saveRequestViewCommand);
    const userId = c.var.user.id;
    const views = viewsOf(userId);
    if ("viewId" in command) {
      const { viewId, isDefault } = command;
      if (!views.some(({ id }) => id === viewId)) throw notFound("Подборка не найдена");
      // At most one view stays pinned: pinning B clears A, and sending false for any view clears
      // the pin of all.
      const pinned = views.map((view) => ({ ...view, isDefault: isDefault && view.id === viewId }));
      world.savedViews.set(userId, pinned);
      return c.json(pinned.find(({ id }) => id === viewId));
    }
    // Checked for new views alone, so a user at the limit can still pin.
    if (views.length >= REQUEST_VIEW_LIMIT) {
      throw new AppError("VALIDATION_ERROR", `Подборок не больше ${REQUEST_VIEW_LIMIT} — удалите лишнюю`);
    }
    const view: SavedRequestView = { id: randomUUID(), isDefault: false, ...command };
    world.savedViews.set(userId, [...views, view]);
    return c.json(view);
  });

  routes.delete("/requests/saved-views/:id", (c) => {
    const { id: userId } = c.var.user;
    // An unknown id removes nothing and still answers 204.
    world.savedViews.set(
      userId,
      viewsOf(userId).filter(({ id }) => id !== c.req.param("id")),
    );
    return c.body(null, 204);
  });
});
