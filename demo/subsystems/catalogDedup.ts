/*
 * Answers a duplicate check with the id and name of each card that matches, looking no further
 * than the caller's own company. Clients match on an equal inn and must be active; machines match
 * on either the serial or the plate number.
 */
import { type CatalogDuplicateMatch, catalogDuplicateCheckSchema } from "@/model/company/catalogDedup";
import { bodyOf } from "../http";
import { subsystem } from "../subsystem";

/** Looks for cards that stand for the same client or machine. */
export const catalogDedup = subsystem(
  () => ({}),
  (routes, world) => {
    routes.post("/catalog-dedup/check", async (c) => {
      const body = await bodyOf(c, catalogDuplicateCheckSchema);
      // A blank serial or plate number in the body matches nothing, so machines that merely lack a
      // plate are not reported as duplicates.
      const found: CatalogDuplicateMatch[] =
        body.kind === "clients"
          ? world.clients.filter(
              ({ company, inn, isActive }) => company === c.var.user.company && isActive && inn === body.inn,
            )
          : world.equipment
              .filter(
                ({ company, serialNumber, plateNumber }) =>
                  company === c.var.user.company &&
                  ((!!body.serialNumber && serialNumber === body.serialNumber) ||
                    (!!body.plateNumber && plateNumber === body.plateNumber)),
              )
              .map(({ id, model, inventoryNumber }) => ({ id, name: `${model} ${inventoryNumber}` }));
      return c.json(found.map(({ id, name }) => ({ id, name })));
    });
  },
);
