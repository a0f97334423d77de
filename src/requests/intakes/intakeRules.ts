/*
 * Turns a customer's message into text for the screen: a caption for the machine, and `Line`
 * values for what was written, who sent it and what came of it. The functions are pure and share
 * no state. The lists keep a fixed order and leave a falsy entry where a piece is absent, so
 * whoever draws them has to accept such entries.
 */
import type { Intake } from "@/model/requests/intakes";
import { requestPath } from "@/model/requests/requestLinks";
import { telLink } from "@/model/text/phones";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import type { Line } from "@/ui/Lines";

export const isNew = ({ status }: Pick<Intake, "status">): boolean => status === "NEW";

export function intakeMachine({ equipment }: Intake): string {
  if (!equipment) return "Машина не указана";
  return dots(equipment.inventoryNumber, `${equipment.manufacturer} ${equipment.model}`);
}

/** What the customer has written, and what is known of an earlier repair. */
export function messageLines(intake: Intake): Line[] {
  // The default lets an intake without check answers add no lines in the spread at the end.
  const { machineDown, description, previousRepair, repairWarranty, repairCheckAnswers = [] } = intake;
  // A missing warranty becomes two undefined dates, so the warranty line drops out; one date is
  // enough to keep it.
  const { laborUntil, partsUntil } = repairWarranty ?? {};
  return [
    machineDown && { text: "Машина стоит — простой считается с этого сообщения", tone: "warn" },
    description,
    previousRepair && {
      text: dots("Предыдущий ремонт", previousRepair.number),
      to: requestPath(previousRepair.id),
    },
    (laborUntil || partsUntil) && {
      text: dots(
        "Гарантия предыдущего ремонта",
        laborUntil && `работы до ${formatIsoDate(laborUntil)}`,
        partsUntil && `запчасти до ${formatIsoDate(partsUntil)}`,
      ),
      kind: "secondary",
    },
    ...repairCheckAnswers.map(({ label, passed }): Line => {
      // An answer with `passed` false reads "Есть проблема" and takes the warn tone, while a
      // passed one carries no tone.
      const text = dots(label, passed ? "В порядке" : "Есть проблема");
      return { text, kind: "secondary", tone: passed ? undefined : "warn" };
    }),
  ];
}

/** Where the machine stands, and whom to call about it. */
export function senderLines({ location, name, phone }: Intake): Line[] {
  return [location && { text: location, kind: "secondary" }, { text: dots(name, phone), to: telLink(phone) }];
}

/** What has become of a message. */
export function outcomeLine({ request }: Intake): Line {
  // Without a request the line has no `to`, so it leads nowhere.
  if (!request) return { text: "Не наше", kind: "caption" };
  return { text: `Заявка ${request.number}`, to: requestPath(request.id) };
}
