/*
 * Lets engineers ask for parts on a request and lets the stock answer. A need is stored in
 * world.partNeeds as PENDING, may gather photos, and then moves to ISSUED, REJECTED or QUOTED
 * through decided, which holds the rules shared by the three answers. Creating a need and adding a
 * photo run through once, so a repeat with the same key does not do the work again. Records leave
 * through shown, which strips what the demo keeps for itself.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import { AppError } from "@/model/server/errors";
import {
  type PartNeed,
  partNeedQuotedSchema,
  partNeedRejectSchema,
  partNeedSchema,
} from "@/requests/partNeeds/partNeedRecords";
import { canAskParts } from "@/requests/partNeeds/partNeedRules";
import { bodyOf, checked, type Env, notFound } from "../http";
import { once } from "../once";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { assertMay, companyRequest, visibleRequest } from "./requestRules";

interface Kept extends PartNeed {
  requestId: string;
  /**
   * The uploaded pictures by photo id. The photos field of the need holds just the ids and
   * addresses that lead here.
   */
  files: Map<string, File>;
}

/** One need that waits for the dispatcher. */
function sample({ requests }: World): Kept[] {
  // The sample leans on the world's requests being there already, with one of this title that has
  // an engineer assigned.
  const request = requests.find(({ title }) => title === "Не поднимает стрелу крана")!;
  return [
    {
      id: randomUUID(),
      requestId: request.id,
      lines: [
        { name: "Клапан предохранительный", article: "КП-25", quantity: 1, unit: "шт" },
        { name: "Масло гидравлическое", article: null, quantity: 20, unit: "л" },
      ],
      comment: "Клапан заклинило, без замены стрела не пойдёт",
      photos: [],
      status: "PENDING",
      decisionComment: null,
      quote: null,
      createdBy: { fullName: request.assignedTo!.fullName },
      createdAt: request.updatedAt,
      files: new Map(),
    },
  ];
}

const photoSchema = z.object({ file: z.file().min(1).mime(["image/jpeg", "image/png"]) });

/** Parts that engineers ask their dispatchers for. */
export const partNeeds = subsystem(sample, (routes, world) => {
  // Takes out the link to the request and the Map of files, so neither gets into the JSON.
  const shown = ({ requestId: _, files: _files, ...need }: Kept): PartNeed => need;
  // Finds the need by the path and checks it through its request, since the need itself does not
  // name a company. An unknown id and another company's need give the same answer.
  const needOf = (c: Context<Env>): Kept => {
    const need = world.partNeeds.find(({ id }) => id === c.req.param("needId"));
    const request = world.requests.find(({ id }) => id === need?.requestId);
    if (!need || request?.company !== c.var.user.company) throw notFound("Запрос не найден");
    return need;
  };
  // A call without the header gets a random key, so it matches no earlier call and is carried out
  // as new.
  const key = (c: Context<Env>) => c.req.header("Idempotency-Key") ?? randomUUID();

  routes.get("/requests/:id/part-needs", (c) => {
    const { id } = visibleRequest(world, c);
    return c.json(world.partNeeds.filter(({ requestId }) => requestId === id).map(shown));
  });

  routes.post("/requests/:id/part-needs", async (c) => {
    const body = await bodyOf(c, partNeedSchema);
    // The body is checked before once, while the rules and the push run inside it, so a retry
    // after a lost answer does not create a second need.
    return once(world, c, key(c), async () => {
      const { user } = c.var;
      const request = companyRequest(world, c);
      if (!canAskParts(request, user)) {
        throw new AppError("NOT_ASSIGNEE", "Запчасти просит назначенный инженер, пока работы идут");
      }
      // The body is spread first, so the fields set below win over fields of the same name in it.
      const need: Kept = {
        ...body,
        id: randomUUID(),
        requestId: request.id,
        photos: [],
        status: "PENDING",
        decisionComment: null,
        quote: null,
        createdBy: { fullName: user.fullName },
        createdAt: new Date().toISOString(),
        files: new Map(),
      };
      world.partNeeds.push(need);
      return c.json(shown(need), 201);
    });
  });

  routes.post("/part-needs/:needId/photos", async (c) => {
    const { file } = checked(photoSchema, await c.req.parseBody());
    return once(world, c, key(c), async () => {
      const need = needOf(c);
      const id = randomUUID();
      // The file and its address share one new id, which is how the route below finds the picture
      // again.
      need.files.set(id, file);
      need.photos = [...need.photos, { id, url: `/api/v1/part-needs/${need.id}/photos/${id}` }];
      return c.json(shown(need), 201);
    });
  });

  routes.get("/part-needs/:needId/photos/:photoId", (c) => {
    const file = needOf(c).files.get(c.req.param("photoId"));
    if (!file) throw notFound("Фото удалено");
    // The type is the one the file was uploaded with, which photoSchema has limited to JPEG or
    // PNG.
    return new Response(file, { headers: { "Content-Type": file.type } });
  });

  /** The stock's answer, where the need still waits for it. */
  const decided = (c: Context<Env>, from: readonly PartNeed["status"][], change: Partial<PartNeed>) => {
    // The right to the stock is checked before the need is looked up, so a user without it is
    // refused the same way whether or not the need exists.
    assertMay(c.var.user, "stock:write");
    const need = needOf(c);
    // The caller names the states it may start from. A QUOTED need can be issued but no longer
    // rejected, and an ISSUED one is in none of the lists, so a second answer is refused.
    if (!from.includes(need.status)) throw new AppError("INVALID_TRANSITION", "По запросу уже решили");
    // Changes the stored need itself, so the lists show the decision from now on.
    return c.json(shown(Object.assign(need, change)));
  };
  routes.post("/part-needs/:needId/issued", (c) => decided(c, ["PENDING", "QUOTED"], { status: "ISSUED" }));
  routes.post("/part-needs/:needId/reject", async (c) => {
    const { comment } = await bodyOf(c, partNeedRejectSchema);
    return decided(c, ["PENDING"], { status: "REJECTED", decisionComment: comment });
  });
  routes.post("/part-needs/:needId/quoted", async (c) => {
    const { quoteId } = await bodyOf(c, partNeedQuotedSchema);
    const quote = world.partQuotes.list.find(({ id }) => id === quoteId);
    // The quote must belong to the user's company, and an unknown quoteId fails the same
    // comparison with undefined.
    if (quote?.company !== c.var.user.company) throw notFound("Запрос цен не найден");
    // Keeps the quote's number rather than its id, as that is what the need shows.
    return decided(c, ["PENDING"], { status: "QUOTED", quote: { number: quote.number } });
  });
});
