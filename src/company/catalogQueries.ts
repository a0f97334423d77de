import { at } from "@/core/at";
import { read } from "@/core/read";
import { readPages } from "@/core/readPages";
import type { Client } from "@/model/company/clientBodies";
import type { Site } from "@/model/company/siteBodies";

export interface ClientPage {
  items: Client[];
  total: number;
}

export const clientDetail = (id: string) => read<Client>(["clients", "detail", id], at("clients", id));

/** The clients to choose from. */
export const clientOptions = () =>
  readPages<Client>(["clients", "options"], at("clients"), { isActive: "true" });

/** The work sites to choose from, where a client is given only his. */
export const siteOptions = (clientId: string | null) =>
  read<Site[]>(["sites", "options", clientId ?? ""], at("sites"), { query: { clientId, isActive: "true" } });

/** Clients found for the owner of a new machine. */
export const clientSearch = (companyId: string | undefined, search: string) =>
  read<ClientPage>(["clients", "equipment-owner", companyId, search], at("clients"), {
    query: { isActive: "true", search, pageSize: 30 },
  });
