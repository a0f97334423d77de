/*
 * Holds the sites where machines work and answers the calls that list and add them. Entries keep a
 * whole client record and a nested pass, and siteAnswer flattens both into the shape that the API
 * returns. A reader sees his company's sites and, when he asks for a customer company, also those
 * of its sites for which he has requests.
 */
import { randomUUID } from "node:crypto";
import { createSiteSchema, type Site as SiteAnswer } from "@/model/company/siteBodies";
import { bodyOf } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { ClientRecord } from "./clients";
import { COMPANIES, type CompanyKey } from "./companies";
import { assertMay } from "./requestRules";

export interface Site {
  id: string;
  company: CompanyKey;
  name: string;
  address: string | null;
  contactName: string | null;
  contactPhone: string | null;
  /** Whose machines work here, where the company serves clients. */
  client: ClientRecord | null;
  /**
   * Null means that no pass is needed, which the answer turns into passRequired: false.
   */
  pass: { leadDays: number; contact: string | null } | null;
}

function sample({ clients }: World): Site[] {
  // Clients are taken by position, so their order in the clients sample decides who owns which
  // site. A missing one becomes null.
  const [nerud = null, most = null, farm = null] = clients;
  // The extra fields are spread last and so override the nulls, which lets each line below name
  // only what it has.
  const site = (number: number, company: CompanyKey, name: string, more: Partial<Site> = {}): Site => ({
    id: sampleId("site", number),
    company,
    name,
    address: null,
    contactName: null,
    contactPhone: null,
    client: null,
    pass: null,
    ...more,
  });
  return [
    site(1, "service", "Карьер «Сосновый»", {
      address: "Тверская обл., 14-й км Бежецкого шоссе",
      contactName: "Мастер участка Лобанов",
      contactPhone: "+7 900 555-03-01",
      client: nerud,
      pass: { leadDays: 2, contact: "Бюро пропусков, до 15:00" },
    }),
    site(2, "service", "Мост через Сестру", { address: "Клин, Набережная ул., опора 3", client: most }),
    site(3, "solo", "Ферма «Заречье»", {
      address: "Самарская обл., с. Заречье",
      contactPhone: "+7 900 555-03-03",
      client: farm,
    }),
    site(4, "factory", "Испытательный полигон", { address: "Первоуральск, Горная ул., 1" }),
    site(5, "factory", "Карьер «Красный Камень»", {
      address: "Свердловская обл., пос. Каменный",
      contactName: "Диспетчер карьера",
      contactPhone: "+7 900 555-03-05",
    }),
    site(6, "fleet", "Белый Лог, северный борт", { address: "Красноярский край, карьер «Белый Лог»" }),
    site(7, "fleet", "Белый Лог, южный борт", { address: "Красноярский край, карьер «Белый Лог»" }),
  ];
}

export const sites = subsystem(sample, (routes, world) => {
  routes.get("/sites", (c) => {
    const clientId = c.req.query("clientId");
    const { company: reader } = c.var.user;
    // Without a clientId all of the reader's own sites pass; with one, only those of that client.
    const own = world.sites.filter(
      ({ company, client }) => company === reader && (!clientId || client?.id === clientId),
    );
    // Of a customer from the exchange, those where his machines are repaired.
    const customers = world.sites.filter(
      ({ id, company }) =>
        company !== reader &&
        COMPANIES[company].id === clientId &&
        world.requests.some((request) => request.company === reader && request.site.id === id),
    );
    // A customer's site is filed under his own company, so its client is not the one the reader
    // asked for. The requested id is written over it, and both kinds then look alike to the
    // caller. Without a clientId no company id matches and the second part is empty.
    return c.json([...own.map(siteAnswer), ...customers.map((site) => ({ ...siteAnswer(site), clientId }))]);
  });

  routes.post("/sites", async (c) => {
    const { clientId, name, ...body } = await bodyOf(c, createSiteSchema);
    // The right is checked after the body is read, so a malformed body is refused first; nothing
    // is stored before both have passed.
    assertMay(c.var.user, "catalog:write");
    const site: Site = {
      id: randomUUID(),
      company: c.var.user.company,
      name,
      address: body.address ?? null,
      contactName: body.contactName ?? null,
      contactPhone: body.contactPhone ?? null,
      client: world.clients.find(({ id }) => id === clientId) ?? null,
      pass: null,
    };
    world.sites.push(site);
    return c.json(siteAnswer(site), 201);
  });
});

/**
 * Takes out the company, client and pass and passes all other fields on, so a field added to Site
 * also appears in the answer. A pass of { leadDays: 2 } gives passRequired true and passLeadDays
 * 2; a null pass gives false, 0 and a null contact.
 */
export function siteAnswer({ client, pass, company: _, ...site }: Site): SiteAnswer {
  return {
    ...site,
    clientId: client?.id ?? null,
    requiredPermits: [],
    passRequired: pass !== null,
    passLeadDays: pass?.leadDays ?? 0,
    passContact: pass?.contact ?? null,
    isActive: true,
  };
}
