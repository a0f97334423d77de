/*
 * Edits the cost limit of one agreement through a form with a single text field. The stored number
 * becomes text, the typed text is read back into a number, and a PATCH goes out only if that
 * number differs from the stored one. Null stands for no limit and is sent like any other value.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { withComma } from "@/model/text/decimals";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { readLimit } from "./agreementRules";
import { agreementsKey } from "./queries";

const limitText = (limit: number | null) => (limit === null ? "" : withComma(limit));

/** The most that the works under an agreement may cost. */
export function LimitEditor({ agreementId, limit }: { agreementId: string; limit: number | null }) {
  const form = useForm({ budgetLimit: limitText(limit) });
  const save = useChange({
    send: (body: { budgetLimit: number | null }) =>
      api(at("agreements", agreementId), { method: "PATCH", body }),
    // The estimates of requests under the agreement show what is left.
    refresh: [agreementsKey, ["estimates"]],
    refused: "here",
    done: (_, { budgetLimit }) => form.fill({ budgetLimit: limitText(budgetLimit) }),
  });
  return (
    <Form
      of={form}
      body={(typed) => {
        // Undefined marks text that can't be read, for which the field shows its error. With a
        // stored limit of 100, text read as 100 sends nothing, and 150 sends { budgetLimit: 150 }.
        const budgetLimit = readLimit(typed.budgetLimit);
        return budgetLimit === undefined || budgetLimit === limit ? null : { budgetLimit };
      }}
      change={save}
      save="Сохранить лимит"
    >
      <FormField
        of={form}
        name="budgetLimit"
        label="Лимит договора с НДС, ₽"
        keyboardType="decimal-pad"
        error={(typed) => (readLimit(typed.budgetLimit) === undefined ? "Введите число" : undefined)}
      />
    </Form>
  );
}
