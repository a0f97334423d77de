/*
 * Sets the prices and parts that a request is closed with, picks the parts included in its act,
 * and serves the act as a PDF. Both edits check the caller's right and the If-Match version before
 * they write through changed, and both answer with the updated request.
 */
import { actContentDisposition } from "@/media/documentNames";
import { includedActPartSchema } from "@/model/requests/actParts";
import { pricingSchema } from "@/model/requests/reviewBodies";
import { AppError } from "@/model/server/errors";
import { EMPTY_PDF } from "../emptyPdf";
import { bodyOf } from "../http";
import { subsystem } from "../subsystem";
import { actOf } from "./deals";
import { newPart } from "./requestRecords";
import { assertMay, assertVersion, changed, companyRequest, detailFor, visibleRequest } from "./requestRules";

/**
 * Empty, since prices, parts and included ids are all kept on the request.
 */
const sample = () => ({});

/** The prices that a request is closed with, and the act that follows. */
export const acts = subsystem(sample, (routes, world) => {
  routes.patch("/requests/:id/pricing", async (c) => {
    const { parts: lines, laborRate, vatRate, ...report } = await bodyOf(c, pricingSchema);
    const request = companyRequest(world, c);
    assertMay(c.var.user, "request:close");
    assertVersion(request, c.req.header("If-Match"));
    // Parts that the body doesn't mention stay as they are; only a line with remove set drops its
    // part.
    const kept = request.parts.flatMap((known) => {
      const line = lines.find(({ id }) => id === known.id);
      if (line?.remove) return [];
      if (!line) return [known];
      // These defaults step in for undefined only, so a field that is left out keeps its old
      // value, while a null is taken as sent. For lotId, null then becomes undefined, which clears
      // the lot.
      const { quantity = known.quantity, unitPrice = known.unitPrice, lotId = known.lotId } = line;
      return [{ ...known, quantity, unitPrice, lotId: lotId ?? undefined }];
    });
    // Only lines without an id make new parts. A line whose id matches no part changes nothing.
    const added = lines
      .filter(({ id }) => !id)
      .map(({ name = "", quantity = 1, unit = "шт", article = null, unitPrice = null, partId = null }) =>
        newPart({ name, quantity, unit, article, unitPrice, partId }),
      );
    // Unlike the fields of a part, a rate that is left out does not keep its old value but becomes
    // null.
    changed(request, {
      ...report,
      laborRate: laborRate ?? null,
      vatRate: vatRate ?? null,
      parts: [...kept, ...added],
    });
    return c.json(detailFor(c.var.user, request));
  });

  routes.patch("/requests/:id/repair-record/included-part", async (c) => {
    const { partId, included } = await bodyOf(c, includedActPartSchema);
    const request = companyRequest(world, c);
    assertMay(c.var.user, "request:close");
    assertVersion(request, c.req.header("If-Match"));
    // The id is taken out first, so including a part twice doesn't double it: [a, b] with a
    // included again gives [b, a].
    const others = (request.includedActParts ?? []).filter((id) => id !== partId);
    changed(request, { includedActParts: included ? [...others, partId] : others });
    return c.json(detailFor(c.var.user, request));
  });

  routes.get("/requests/:id/act", (c) => {
    const act = actOf(visibleRequest(world, c));
    if (!act) throw new AppError("NOT_FOUND", "Акта ещё нет");
    return c.body(EMPTY_PDF, 200, {
      "Content-Type": "application/pdf",
      "Content-Disposition": actContentDisposition(act.number),
    });
  });
});
