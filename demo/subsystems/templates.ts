/*
 * Lets a changed work template be tried in one request before it enters the catalogue. Starting a
 * trial puts the draft in place of the request's copy and adds an entry to world.templates;
 * publishing moves the draft into world.workTypes, and discarding puts the former copy back. Both
 * endings remove the entry, so an entry means that the trial is under way. Requests hold their own
 * copies of templates, and templatesOf works out what the catalogue and the trials mean for them
 * at each reading.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import type { z } from "zod";
import { STATUS_META } from "@/model/requests/requestCodes";
import type { RequestWorkType } from "@/model/requests/requestDetail";
import { AppError } from "@/model/server/errors";
import type { RequestTemplateSnapshot } from "@/model/templates/templates";
import {
  applyRequestTemplateSchema,
  finishTemplatePilotSchema,
  startTemplatePilotSchema,
  type storedTemplatePilotSchema,
  type WorkTypeInput,
  workTypeSchema,
} from "@/model/templates/workTypeBodies";
import type { TemplateVersionResults } from "@/requests/templates/versionResults";
import { bodyOf, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { RequestRecord } from "./requestRecords";
import { assertMay, assertVersion, changed, companyRequest, may, visibleRequest } from "./requestRules";
import type { Person } from "./users";

type Trial = z.output<typeof storedTemplatePilotSchema>;

/**
 * Leaves out latest and pilot, which templatesOf works out and which would otherwise be stored.
 * Copies without a version count as version 1.
 */
const snapshotOf = ({ latest: _, pilot: _pilot, ...copy }: RequestWorkType): RequestTemplateSnapshot => ({
  version: 1,
  parts: [],
  controlSteps: [],
  ...copy,
});

/** A request's copies of its templates, with what has become of the templates since. */
export function templatesOf(world: World, user: Person, request: RequestRecord): RequestWorkType[] {
  return request.workTypes.map((copy) => {
    const current = world.workTypes.find(({ id }) => id === copy.id);
    // A template gone from the catalogue has nothing to compare with, so the copy goes out as it
    // is.
    if (!current) return copy;
    const { version } = snapshotOf(current);
    const trial = world.templates.find(({ snapshot }) => snapshot.id === copy.id);
    // The trial can be published once its request is closed; statuses not named here count as
    // running.
    const stateHere = { CLOSED: "READY", CANCELLED: "CANCELLED" }[request.status as string] ?? "RUNNING";
    // A trial held in another request gives BLOCKED here, since a template has one trial at a
    // time.
    const state = !trial ? "AVAILABLE" : trial.requestId === request.id ? stateHere : "BLOCKED";
    const isOffered = trial || !STATUS_META[request.status].terminal;
    // With version 2 in the catalogue, a copy at version 1 gets latest, and a new trial is offered
    // as version 3. During a trial the trial's own version is shown instead.
    return {
      ...copy,
      ...(version > (copy.version ?? 1) && { latest: snapshotOf(current) }),
      ...(isOffered && {
        pilot: {
          version: trial?.snapshot.version ?? version + 1,
          state: state as NonNullable<RequestWorkType["pilot"]>["state"],
          canManage: may(user, "catalog:write"),
        },
      }),
    };
  });
}

/** The trials of changed templates that are under way. */
const sample = (): Trial[] => [];

export const templates = subsystem(sample, (routes, world) => {
  // Replaces by id and keeps the order. A template that the request does not hold changes none of
  // its copies.
  const setCopy = (request: RequestRecord, copy: RequestWorkType) =>
    changed(request, { workTypes: request.workTypes.map((one) => (one.id === copy.id ? copy : one)) });
  const currentOf = (id: string | undefined) => {
    const current = world.workTypes.find((known) => known.id === id);
    if (!current) throw notFound("Шаблон не найден");
    return current;
  };

  // Prefills a form from a request and stores nothing; without engineer hours it suggests 1.
  routes.get("/work-types/from-request/:id", (c) => {
    const { title, engineerHours, equipment, parts } = visibleRequest(world, c);
    return c.json({
      name: title,
      hours: engineerHours ?? 1,
      models: [equipment.model],
      checklist: ["Осмотреть узел", "Заменить изношенные детали", "Проверить под нагрузкой"],
      parts: parts.map(({ partId, article, name, unit, quantity }) => ({
        partId,
        article,
        name,
        unit,
        quantity,
      })),
    } satisfies WorkTypeInput);
  });

  routes.post("/work-types", async (c) => {
    const { models: _, isActive: _active, ...work } = await bodyOf(c, workTypeSchema);
    assertMay(c.var.user, "catalog:write");
    // The lists are defaults that the body may override, while id and version come last and win.
    const made = { checklist: [], controlSteps: [], parts: [], ...work, id: randomUUID(), version: 1 };
    world.workTypes.push(made);
    return c.json(made, 201);
  });

  routes.patch("/requests/:id/template-version", async (c) => {
    const { workTypeId } = await bodyOf(c, applyRequestTemplateSchema);
    const request = companyRequest(world, c);
    assertMay(c.var.user, "request:update");
    assertVersion(request, c.req.header("If-Match"));
    setCopy(request, currentOf(workTypeId));
    return c.json({});
  });

  routes.post("/work-types/:id/pilot", async (c) => {
    const { requestId, version, draft } = await bodyOf(c, startTemplatePilotSchema);
    assertMay(c.var.user, "catalog:write");
    const request = world.requests.find(({ id }) => id === requestId);
    const copy = request?.workTypes.find(({ id }) => id === c.req.param("id"));
    if (!request || !copy) throw notFound("Шаблона нет в заявке");
    assertVersion(request, c.req.header("If-Match"));
    if (world.templates.some(({ snapshot }) => snapshot.id === copy.id)) {
      throw new AppError("INVALID_TRANSITION", "Пробная версия уже проверяется");
    }
    const previous = snapshotOf(copy);
    // Fields the draft leaves out stay as in the request's copy. The version comes from the call
    // and wins. The former copy is kept beside it for a discard.
    const snapshot = { ...previous, ...draft, version };
    world.templates.push({ requestId, previous, snapshot, discarded: false });
    setCopy(request, snapshot);
    return c.json({}, 201);
  });

  /** The trial that the call ends, and its request. */
  const ended = async (c: Context<Env>) => {
    // The caller gets end instead of a removed trial, so publish can still refuse and leave it
    // running. place is an index, so end has to run before another trial is removed.
    const { requestId } = await bodyOf(c, finishTemplatePilotSchema);
    assertMay(c.var.user, "catalog:write");
    const place = world.templates.findIndex(
      (trial) => trial.requestId === requestId && trial.snapshot.id === c.req.param("id"),
    );
    const request = world.requests.find(({ id }) => id === requestId);
    if (place < 0 || !request) throw notFound("Пробная версия не найдена");
    return { request, end: () => world.templates.splice(place, 1)[0]! };
  };
  routes.post("/work-types/:id/pilot/publish", async (c) => {
    const { request, end } = await ended(c);
    if (request.status !== "CLOSED") {
      throw new AppError("INVALID_TRANSITION", "Сначала закройте заявку с пробной версией");
    }
    const { snapshot } = end();
    // A new record: requests keep the copies that they have.
    world.workTypes.splice(world.workTypes.indexOf(currentOf(snapshot.id)), 1, snapshot);
    return c.json({});
  });
  routes.post("/work-types/:id/pilot/discard", async (c) => {
    const { request, end } = await ended(c);
    // Unlike publishing, this works whatever the request's status.
    setCopy(request, end().previous);
    return c.json({});
  });

  routes.get("/work-types/:id/version-results", (c) => {
    const closed = world.requests.filter(
      ({ company, status }) => company === c.var.user.company && status === "CLOSED",
    );
    const requests = closed.map(({ id, number }) => ({ id, number }));
    const { version = 1, checklist } = currentOf(c.req.param("id"));
    // Hours and measured are fixed demo values; completed counts the company's closed requests.
    // Both rows below start from these figures.
    const figures = { completed: requests.length, averageHours: 3.5, measured: 2, requests };
    // An empty checklist gives no returns, and with no closed requests the step comes with an
    // empty list.
    const returns = checklist.slice(0, 1).map((step) => ({ step, count: 1, requests: requests.slice(0, 1) }));
    return c.json({
      days: 180,
      truncated: false,
      versions: [
        { ...figures, version, returns: [] },
        { ...figures, version: null, averageHours: null, returns },
      ],
    } satisfies TemplateVersionResults);
  });
});
