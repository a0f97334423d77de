import { expect, test } from "vitest";
import { z } from "zod";
import {
  agreementDtoSchema,
  contractorAgreementSchema,
  deadlineGroupSchema,
} from "@/exchange/agreements/agreementRecords";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a request sent under an agreement is shown to its contractor alone", async () => {
  const customer = await demo.signIn("admin@fleet.example.com");
  const all = fits(z.array(agreementDtoSchema), (await customer("/agreements")).content);
  fits(z.array(deadlineGroupSchema), (await customer("/agreements/deadlines")).content);
  const drafts = (await customer("/requests?status=DRAFT")).content.items;
  const { id: requestId, title } = drafts.find(({ onExchange }: { onExchange: boolean }) => !onExchange);
  const { id } = all.find(({ name }) => name.startsWith("ИП"))!;
  const sent = await customer(`/agreements/${id}/send`, { body: { requestId } });
  expect(sent.content).toMatchObject({ price: null, target: { name: "ИП Ершов П. С." } });
  const sees = async (email: string) => {
    const contractor = await demo.signIn(email);
    const { items } = (await contractor("/exchange/listings?scope=open")).content;
    return items.some((listing: { title: string }) => listing.title === title);
  };
  expect(await sees("owner@solo.example.com")).toBe(true);
  expect(await sees("dispatcher@service.example.com")).toBe(false);
});

test("both sides of an agreement see its new limit", async () => {
  const customer = await demo.signIn("admin@fleet.example.com");
  const contractor = await demo.signIn("dispatcher@service.example.com");
  const theirs = async () =>
    fits(z.array(contractorAgreementSchema), (await contractor("/agreements/as-contractor")).content)[0]!;
  const { id } = await theirs();
  await customer(`/agreements/${id}`, { method: "PATCH", body: { budgetLimit: null } });
  expect((await theirs()).budget).toMatchObject({ limit: null, remaining: null });
});
