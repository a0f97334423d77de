/*
 * Holds the sample work sites, each tied to a company by its key and, where that company serves
 * clients, to a client record. The site helper fills the optional fields with null, so that an
 * entry names only what it has. Machines point to these records and reach their company and client
 * through them.
 */
import type { CompanyKey } from "./companies";
import { sampleId } from "./ids";

interface Client {
  id: string;
  name: string;
  contactName: string;
  phone: string;
  address: string | null;
}

export interface Site {
  id: string;
  company: CompanyKey;
  name: string;
  address: string | null;
  contactName: string | null;
  contactPhone: string | null;
  /** Whose machines work here, where the company serves clients. */
  client: Client | null;
  /**
   * Of the sample sites, only pines has a pass, and the others keep null.
   */
  pass: { leadDays: number; contact: string | null } | null;
}

/**
 * Clients and sites are numbered separately. The kind given to sampleId keeps their ids apart:
 * client 1 begins with cc, site 1 with 5e.
 */
const NERUD: Client = {
  id: sampleId("client", 1),
  name: "ООО «Нерудпром Север»",
  contactName: "Панин Юрий Борисович",
  phone: "+7 900 555-02-01",
  address: "Тверь, Промышленный проезд, 4",
};
const MOST: Client = {
  id: sampleId("client", 2),
  name: "АО «Мостоотряд-9»",
  contactName: "Галкина Инна Павловна",
  phone: "+7 900 555-02-02",
  address: "Клин, Заводская ул., 17",
};
const FARM: Client = {
  id: sampleId("client", 3),
  name: "КФХ «Заречье»",
  contactName: "Сычёв Антон Маркович",
  phone: "+7 900 555-02-03",
  address: null,
};

/**
 * The spread comes last so that the given fields win over the nulls. It would also win over id,
 * company and name if an entry passed one of them.
 */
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

/**
 * The number makes the id, so an entry keeps its number when it is moved and a new one takes the
 * next free number.
 */
export const SITES = {
  pines: site(1, "service", "Карьер «Сосновый»", {
    address: "Тверская обл., 14-й км Бежецкого шоссе",
    contactName: "Мастер участка Лобанов",
    contactPhone: "+7 900 555-03-01",
    client: NERUD,
    pass: { leadDays: 2, contact: "Бюро пропусков, до 15:00" },
  }),
  bridge: site(2, "service", "Мост через Сестру", {
    address: "Клин, Набережная ул., опора 3",
    client: MOST,
  }),
  farm: site(3, "solo", "Ферма «Заречье»", {
    address: "Самарская обл., с. Заречье",
    contactPhone: "+7 900 555-03-03",
    client: FARM,
  }),
  range: site(4, "factory", "Испытательный полигон", { address: "Первоуральск, Горная ул., 1" }),
  stone: site(5, "factory", "Карьер «Красный Камень»", {
    address: "Свердловская обл., пос. Каменный",
    contactName: "Диспетчер карьера",
    contactPhone: "+7 900 555-03-05",
  }),
  north: site(6, "fleet", "Белый Лог, северный борт", { address: "Красноярский край, карьер «Белый Лог»" }),
  south: site(7, "fleet", "Белый Лог, южный борт", { address: "Красноярский край, карьер «Белый Лог»" }),
} as const;
/**
 * Lets the compiler refuse a row in the machine table that names an unknown site.
 */
export type SiteKey = keyof typeof SITES;
