/*
 * Serves what companies, their people and their clients' cards hold: settings, public profile,
 * pass data, invitations, portal links and the merging of double clients. Its own state is a set
 * of maps and a journal, while settings, clients and requests belong to the world and are changed
 * there in place. Bodies are checked by a schema before anything is stored. Client routes first
 * find the client within the caller's company, and a merge needs the token of an earlier preview.
 */
import { randomBytes, randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import type { PriorityInviteEvent } from "@/company/clients/clientQueries";
import type { CompanyProfile } from "@/company/contractor/contractorRules";
import type { OnboardingCounts } from "@/company/onboarding/onboardingSteps";
import type { PassData } from "@/company/pass/passRecords";
import { maskPassport, normalizePlate } from "@/company/pass/passRules";
import {
  type CatalogMergePreview,
  catalogDedupInputSchema,
  catalogDedupKindSchema,
  catalogDedupMergeSchema,
} from "@/model/company/catalogDedup";
import type { Client } from "@/model/company/clientBodies";
import { companySettingsSchema } from "@/model/company/companyBodies";
import { missingRequisites, requisitesFormatIssues } from "@/model/company/requisites";
import { AppError } from "@/model/server/errors";
import { bodyOf, checked, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import { CONTRACTORS, ratingOf } from "./contractors";
import { assertMay } from "./requestRules";
import type { Person } from "./users";

/**
 * The id may hold only lower-case hex digits and dashes, so a path with another word in that place
 * does not match these routes.
 */
const CLIENT = "/clients/:id{[0-9a-f-]+}";
/**
 * 24 random bytes give 48 hex characters.
 */
const newToken = () => randomBytes(24).toString("hex");

/**
 * Null for the year is let through before coercion, which would otherwise turn it into 0 and fail
 * the lower bound of 1900. The slug starts and ends with a letter or digit and has 1 to 38
 * characters between them, hence 3 to 40 in all.
 */
const profileSchema = z.object({
  about: z.string().max(1500),
  foundedYear: z.coerce.number().int().min(1900, "Год от 1900").nullable(),
  brands: z.array(z.string()),
  equipmentKinds: z.array(z.string()),
  workKinds: z.array(z.string()),
  cities: z.array(z.string()),
  inCatalog: z.boolean(),
  otherBrandQuotes: z.unknown(),
  publicSlug: z
    .string()
    .regex(/^[a-z0-9][a-z0-9-]{1,38}[a-z0-9]$/, "От 3 до 40 знаков")
    .nullable(),
});

/**
 * Spaces are taken out of the series before its pattern is tried, so "28 10" passes as "2810". The
 * number has no such step, and "123 456" is refused. The plate is stored as normalizePlate returns
 * it, and consent must be exactly true.
 */
const passSchema = z.object({
  birthDate: z.iso.date("Дата в формате ДД.ММ.ГГГГ"),
  passport: z.object({
    series: z
      .string()
      .overwrite((text) => text.replace(/\s/g, ""))
      .regex(/^\d{4}$/, "Четыре цифры"),
    number: z.string().regex(/^\d{6}$/, "Шесть цифр"),
    issuedBy: z.string().min(3, "Укажите, кем выдан"),
    issuedAt: z.iso.date("Дата в формате ДД.ММ.ГГГГ"),
    divisionCode: z.string(),
  }),
  vehicle: z
    .object({
      make: z.string(),
      model: z.string(),
      color: z.string(),
      plate: z.string().transform(normalizePlate),
    })
    .nullable(),
  consent: z.literal(true, "Без согласия данные не сохранить"),
});

/**
 * Builds new lists on each call, so companies without a saved profile share none.
 */
const emptyProfile = (): CompanyProfile["profile"] => ({
  brands: [],
  equipmentKinds: [],
  workKinds: [],
  cities: [],
  about: null,
  foundedYear: null,
  inCatalog: false,
  otherBrandQuotes: false,
  publicSlug: null,
});

/**
 * Has the shape that the PUT route stores: the fields of passSchema, with the time of consent in
 * place of the consent itself.
 */
const PASS = {
  birthDate: "1985-03-12",
  passport: {
    series: "2810",
    number: "123456",
    issuedBy: "УМВД России по Тверской области",
    issuedAt: "2010-05-12",
    divisionCode: "690-001",
  },
  vehicle: { make: "Lada", model: "Largus", color: "белый", plate: "А123АА 69" },
  consentAt: "2026-01-12T08:00:00.000Z",
};

/** What a company and its people say of themselves, and what ties its clients to the platform. */
export const companyCards = subsystem(
  ({ users }: World) => ({
    profiles: new Map<CompanyKey, CompanyProfile["profile"]>(),
    passes: new Map<string, PassData & { consentAt: string }>(
      users.filter(({ email }) => email === "engineer2@service.example.com").map(({ id }) => [id, PASS]),
    ),
    portalLinks: new Map<string, string>(),
    invitations: new Map<string, string>(),
    journal: [] as (PriorityInviteEvent & { clientId: string })[],
    previews: new Map<string, string>(),
  }),
  (routes, world) => {
    // The maps have different keys: profiles go by company, passes by user id, portal links and
    // invitations by client id, previews by their token.
    const data = world.companyCards;
    /** With the figures that customers see in the company's offers. */
    const profileOf = (company: CompanyKey): CompanyProfile => {
      // Figures and engineers come from the fixed table and the rating is worked out from reviews,
      // so saving a profile changes only the profile part of the answer.
      const { closedJobs, profile } = CONTRACTORS[company];
      const { closedTotal, arrivalHours, returnRate, engineers } = profile;
      return {
        company: { name: COMPANIES[company].name },
        profile: data.profiles.get(company) ?? emptyProfile(),
        stats: {
          closedTotal,
          closedExchange: closedJobs,
          arrivalHours,
          returnRate,
          rating: ratingOf(world, company),
        },
        engineers,
      };
    };

    routes.patch("/company", async (c) => {
      assertMay(c.var.user, "company:write");
      const settings = world.companies[c.var.user.company];
      const body = await bodyOf(c, companySettingsSchema.partial());
      // The partial body is laid over the stored settings, so that the format check sees new and
      // old values together. Nothing is stored until it passes.
      const next = { ...settings, ...body };
      const issues = requisitesFormatIssues(next, settings.mode);
      if (issues.length > 0) throw new AppError("VALIDATION_ERROR", "Проверьте заполненные поля", issues);
      // Writes into the existing object, which the world goes on sharing. The new list of missing
      // requisites comes last, because next still carries the old one.
      Object.assign(settings, next, { missingRequisites: missingRequisites(next) });
      return c.json(settings);
    });

    routes.get("/company/onboarding", (c) => c.json(onboardingOf(world, c.var.user, profileOf)));
    routes.get("/company/profile", (c) => c.json(profileOf(c.var.user.company)));
    routes.patch("/company/profile", async (c) => {
      assertMay(c.var.user, "company:write");
      const { company } = c.var.user;
      // The profile is replaced whole, so the body has to bring all of its lists and not just the
      // changed ones.
      data.profiles.set(company, await bodyOf(c, profileSchema));
      return c.json(profileOf(company));
    });

    // The short view, with the passport masked. The full numbers are given only when the query has
    // a non-empty "full".
    const passOf = (userId: string) => {
      const pass = data.passes.get(userId);
      return {
        filled: !!pass,
        passportMasked: pass?.passport ? maskPassport(pass.passport.series, pass.passport.number) : null,
        vehicle: pass?.vehicle ?? null,
        consentByAdmin: false,
        consentAt: pass?.consentAt ?? new Date().toISOString(),
      };
    };
    // Both checks and returns the id, so a route that uses the result as its key cannot touch
    // another person's record: the throw comes before the map is changed.
    const ownId = (c: Context<Env>) => {
      if (c.req.param("id") !== c.var.user.id) throw new AppError("FORBIDDEN", "Недостаточно прав");
      return c.var.user.id;
    };
    routes.get("/users/:id/pass-data", (c) => {
      const userId = ownId(c);
      if (!c.req.query("full")) return c.json(passOf(userId));
      // The defaults make an absent record answer with three nulls, so the form gets the same keys
      // either way.
      const { birthDate = null, passport = null, vehicle = null } = data.passes.get(userId) ?? {};
      return c.json({ birthDate, passport, vehicle });
    });
    routes.put("/users/:id/pass-data", async (c) => {
      // The consent flag is dropped once it has been checked, and the time of saving is kept
      // instead.
      const { consent: _, ...pass } = await bodyOf(c, passSchema);
      data.passes.set(ownId(c), { ...pass, consentAt: new Date().toISOString() });
      return c.json(passOf(c.var.user.id));
    });
    routes.delete("/users/:id/pass-data", (c) => {
      data.passes.delete(ownId(c));
      return c.body(null, 204);
    });

    // An unknown id leaves the client undefined, whose company matches nobody's, so it gets the
    // same 404 as a client of another company. The permission is checked only after that.
    const clientOf = (c: Context<Env>) => {
      const client = world.clients.find(({ id }) => id === c.req.param("id"));
      if (client?.company !== c.var.user.company) throw notFound("Клиент не найден");
      assertMay(c.var.user, "client:write");
      return client;
    };
    // A confirmed tie can be neither invited anew nor revoked by the company.
    const assertNotTied = ({ priorityInvitationStatus }: Client) => {
      if (priorityInvitationStatus === "CONNECTED")
        throw new AppError("INVALID_TRANSITION", "Заказчик уже подтвердил связь");
    };
    // Adds at the front, so the journal reads newest first without sorting.
    const noted = (clientId: string, event: PriorityInviteEvent["event"], { fullName }: Person) => {
      const at = new Date().toISOString();
      data.journal.unshift({ id: randomUUID(), clientId, event, at, author: fullName });
    };
    routes.post(`${CLIENT}/priority-invite`, (c) => {
      const client = clientOf(c);
      assertNotTied(client);
      const token = newToken();
      // Noted before the new token is set. The other way round, has() would find that token and
      // call even a first invitation REISSUED.
      noted(client.id, data.invitations.has(client.id) ? "REISSUED" : "ISSUED", c.var.user);
      data.invitations.set(client.id, token);
      client.priorityInvitationStatus = "PENDING";
      // Seven days of 86,400,000 ms: an invitation made on 1 March at 10:00 UTC ends on 8 March at
      // 10:00 UTC.
      client.priorityInviteExpiresAt = new Date(Date.now() + 7 * 86_400_000).toISOString();
      return c.json({ token });
    });
    // Hands out the standing token and notes the copying, without a new token or a later end date.
    routes.post(`${CLIENT}/priority-invite/copy`, (c) => {
      const { id } = clientOf(c);
      noted(id, "COPIED", c.var.user);
      return c.json({ token: data.invitations.get(id) });
    });
    routes.delete(`${CLIENT}/priority-invite`, (c) => {
      const client = clientOf(c);
      assertNotTied(client);
      noted(client.id, "REVOKED", c.var.user);
      client.priorityInvitationStatus = "REVOKED";
      client.priorityInviteExpiresAt = null;
      return c.body(null, 204);
    });
    routes.get(`${CLIENT}/priority-invite/journal`, (c) =>
      c.json(data.journal.filter(({ clientId }) => clientId === c.req.param("id"))),
    );

    routes.get(`${CLIENT}/portal-link`, (c) =>
      c.json({ token: data.portalLinks.get(clientOf(c).id) ?? null }),
    );
    routes.post(`${CLIENT}/portal-link`, (c) => {
      const token = newToken();
      // One link for each client: a new token takes the place of the old. If clientOf throws, the
      // token made above is stored nowhere.
      data.portalLinks.set(clientOf(c).id, token);
      return c.json({ token });
    });
    routes.delete(`${CLIENT}/portal-link`, (c) => {
      data.portalLinks.delete(clientOf(c).id);
      return c.body(null, 204);
    });

    // Only clients with the same tax number are found: that is enough to try a merge on.
    const cardsOf = (c: Context<Env>) =>
      checked(catalogDedupKindSchema, c.req.param("kind")) === "clients"
        ? world.clients.filter(({ company, isActive }) => company === c.var.user.company && isActive)
        : [];
    routes.get("/catalog-dedup/:kind/:id/candidates", (c) => {
      const cards = cardsOf(c);
      const card = cards.find(({ id }) => id === c.req.param("id"));
      // Cards without a tax number are skipped, as two nulls would otherwise count as equal. An
      // unknown id leaves the card undefined and gives an empty list.
      const same = cards.filter(({ id, inn }) => id !== card?.id && !!inn && inn === card?.inn);
      return c.json(same.map(({ id, name, inn }) => ({ id, name, identifiers: [`ИНН ${inn}`] })));
    });
    // Searches only what cardsOf allows, so a card that was merged away and made inactive is not
    // found again, nor is any card of a kind other than clients.
    const cardNamed = (c: Context<Env>, wanted: string | undefined) => {
      const card = cardsOf(c).find(({ id }) => id === wanted);
      if (!card) throw notFound();
      return card;
    };
    routes.post("/catalog-dedup/:kind/:id/preview", async (c) => {
      const { sourceId } = await bodyOf(c, catalogDedupInputSchema);
      const previewToken = randomBytes(32).toString("hex");
      data.previews.set(previewToken, sourceId);
      // Counts by the same condition that the merge uses to move requests, so the figure holds as
      // long as no request changes in between.
      const moved = world.requests.filter(({ client }) => client?.id === sourceId).length;
      const named = (id: string | undefined) => ({ id: id ?? "", name: cardNamed(c, id).name });
      return c.json({
        target: named(c.req.param("id")),
        source: named(sourceId),
        moves: moved > 0 ? [{ label: "Заявки", count: moved }] : [],
        blockers: [],
        previewToken,
      } satisfies CatalogMergePreview);
    });
    routes.post("/catalog-dedup/:kind/:id/merge", async (c) => {
      const { sourceId, previewToken } = await bodyOf(c, catalogDedupMergeSchema);
      // The token must belong to a preview of this very source. An unknown token yields undefined
      // and is refused in the same way.
      if (data.previews.get(previewToken) !== sourceId)
        throw new AppError("STALE_VERSION", "Карточки изменились — посмотрите перенос ещё раз");
      // The target is looked up before the source is switched off, so a missing target leaves both
      // cards as they were.
      const target = cardNamed(c, c.req.param("id"));
      cardNamed(c, sourceId).isActive = false;
      // A request carries its client's id and name itself, so both are rewritten. With the id
      // alone changed, it would still show the old name.
      for (const request of world.requests)
        if (request.client?.id === sourceId)
          Object.assign(request.client, { id: target.id, name: target.name });
      return c.body(null, 204);
    });
  },
);

/**
 * Counts what the company has set up so far. It takes profileOf as an argument because that
 * function lives inside the subsystem, next to the saved profiles it reads.
 */
function onboardingOf(
  world: World,
  { company }: Person,
  profileOf: (company: CompanyKey) => CompanyProfile,
): OnboardingCounts {
  const own = <Item extends { company: CompanyKey }>(items: readonly Item[]) =>
    items.filter((item) => item.company === company);
  const staff = own(world.users);
  const { brands, equipmentKinds, cities, inCatalog } = profileOf(company).profile;
  const machines = own(world.equipment);
  // Only lengths go out, not the records. A machine without a list of operators counts as one with
  // an empty list, and so as lacking an operator.
  return {
    mode: COMPANIES[company].mode,
    missingRequisites: world.companies[company].missingRequisites,
    engineers: staff.filter(({ role }) => role === "ENGINEER").length,
    engineersWithoutApp: 0,
    clients: own(world.clients).length,
    equipment: machines.length,
    operators: staff.filter(({ role }) => role === "OPERATOR").length,
    equipmentWithoutOperator: machines.filter(({ operators = [] }) => operators.length === 0).length,
    sites: own(world.sites).length,
    requests: own(world.requests).length,
    closedRequests: own(world.requests).filter(({ status }) => status === "CLOSED").length,
    profile: {
      brands: brands.length,
      equipmentKinds: equipmentKinds.length,
      cities: cities.length,
      inCatalog,
    },
  };
}
