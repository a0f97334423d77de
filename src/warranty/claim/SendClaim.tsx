/*
 * Marks a claim as sent with one and the same POST, whether the maker is on the platform or got a
 * letter. After it the queries touched by the claim are refreshed and the user is told the day by
 * which the maker must answer.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { ChangeButton } from "@/ui/ChangeButton";
import { deadlineDay } from "../claimTexts";
import { manufacturerClaim, touchedByClaim } from "../queries";

/** Sends the claim to a maker on the platform, or notes that the letter to another one has gone out. */
export function SendClaim({ claim }: { claim: ManufacturerClaim }) {
  const { id, requestId, manufacturer, issues } = claim;
  const { inKalvor, email } = manufacturer;
  // Any open issue disables the button. `ask` gives false for a maker on the platform; for another
  // one it asks whether the letter has left, since the app cannot know. `taken` accepts the claim
  // only once it has `sentAt`: a draft that merely exists proves nothing.
  return (
    <ChangeButton<ManufacturerClaim>
      title={inKalvor ? "Отправить производителю" : "Отметить отправленной"}
      disabled={issues.length > 0}
      ask={() =>
        !inKalvor && {
          title: "Письмо отправлено?",
          text: `Отметьте, когда PDF и Excel ушли на ${email || "адрес производителя"} — пойдёт срок ответа 5 рабочих дней.`,
          yes: "Отправлено",
          no: "Ещё нет",
        }
      }
      send={() => api(at("manufacturer-claims", id, "sent"), { method: "POST" })}
      taken={() => taken(manufacturerClaim(requestId), ({ claim: now }) => (now?.sentAt ? now : undefined))}
      refresh={touchedByClaim(requestId)}
      done={({ number, deadlineAt }) =>
        tell("Отправлено", `Рекламация ${number}: ответ производителя — до ${deadlineDay(deadlineAt)}`)
      }
      refused={["Не отправлено", "Повторите"]}
    />
  );
}
