/*
 * Lets the factory accept a claim for assessment on site, or refuse it, from one text field. Form
 * builds the body with assessment or claimRefusal, and either one goes through the same change to
 * the claim's decide path. The two answers differ in what they ask of the text.
 */
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { useTheme } from "@/ui/theme";
import { refusalLacks, tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { assessment, type ClaimDecision, claimRefusal, DECISION_MIN } from "./visitForms";
import { type FactorySide, TOUCHED_BY_VISIT } from "./visitSides";

/** Before the factory agrees to a visit, it takes on the claim that the visit is about. */
export function DecideClaim({ side }: { side: FactorySide }) {
  // These are the theme's text styles. In the lacks callbacks below, text is the typed comment
  // instead.
  const { text } = useTheme();
  const form = useForm({ text: "" });
  const decide = useChange({
    send: (body: ClaimDecision) =>
      api(at("incoming-claims", side.claimId, "decide"), { method: "POST", body }),
    // The decision counts as taken when the claim's status equals the one that was sent.
    taken: ({ decision }) => side.becomes(({ claimStatus }) => claimStatus === decision),
    refresh: TOUCHED_BY_VISIT,
    refused: "here",
  });
  return (
    <Form
      of={form}
      body={assessment}
      change={decide}
      save="Принять для оценки на выезде"
      lacks={({ text }) => [tooShort(text, DECISION_MIN, "комментарий")]}
      other={{
        title: "Отклонить рекламацию",
        body: claimRefusal,
        // A refusal has a check of its own, with the same minimum length as the comment on
        // acceptance.
        lacks: ({ text }) => refusalLacks(text, DECISION_MIN),
      }}
    >
      <Text style={text.secondary}>
        Сначала примите рекламацию для осмотра. Условия укажите, если они есть. После этого согласуйте выезд
        отдельной кнопкой.
      </Text>
      <FormField
        of={form}
        name="text"
        label="Условия или комментарий к рекламации"
        multiline
        maxLength={3000}
      />
    </Form>
  );
}
