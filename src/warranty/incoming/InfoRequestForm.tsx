/*
 * Lets the recipient of a claim tick the kinds of data he lacks, add a comment and post both as a
 * decision on the claim. The ticks live in component state and the comment in the form store;
 * infoRequest joins them into one body, or gives null when nothing is ticked and the comment is
 * short. That same body is what the sending posts and what the check afterwards looks for among
 * the claim's events.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears } from "@/core/taken";
import { CLAIM_INFO_ITEMS, CLAIM_INFO_LABELS, type ClaimInfoItem } from "@/model/warranty/claimCodes";
import { claimInfoRequestText } from "@/model/warranty/claimRules";
import { CheckRow } from "@/ui/CheckRow";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { Section } from "@/ui/Section";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { touchedOn } from "../claimSide";
import { incomingClaim } from "../queries";
import { type InfoRequest, infoRequest } from "./incomingCardRules";

/** Asks the claim's owner for what the recipient needs before he can decide. */
export function InfoRequestForm({ id, close }: { id: string; close(): void }) {
  const form = useForm({ text: "" });
  const [items, setItems] = useState<readonly ClaimInfoItem[]>([]);
  // Builds a new array on each press, and the items keep the order of ticking: tick A, tick B,
  // untick A and tick it again, and the request carries B, A.
  const toggle = (item: ClaimInfoItem) =>
    setItems(items.includes(item) ? items.filter((chosen) => chosen !== item) : [...items, item]);
  const ask = useChange({
    send: (body: InfoRequest) => api(at("incoming-claims", id, "decide"), { method: "POST", body }),
    // The request is recognised by its text, put together from the ticked items and the trimmed
    // comment. It must equal the event's text to the letter, so the trimming and the order of the
    // items matter here.
    taken: ({ requestedItems, text }) => {
      const question = claimInfoRequestText(requestedItems, text.trim());
      return appears(
        "question",
        incomingClaim(id),
        ({ events }) => events,
        (event) => event.kind === "INFO_REQUESTED" && event.text === question,
      );
    },
    refresh: touchedOn({ incoming: true }),
    fields: ["text"],
    refused: ["Запрос не отправлен", "Повторите отправку"],
    done: close,
  });
  return (
    <Section title="Что запросить">
      <Form
        of={form}
        body={({ text }) => infoRequest(items, text)}
        lacks={({ text }) => [tooShort(text, 10, "отметка или комментарий")]}
        change={ask}
        save="Отправить запрос"
        cancel={close}
      >
        <Group>
          {CLAIM_INFO_ITEMS.map((item) => (
            <CheckRow key={item} checked={items.includes(item)} onToggle={() => toggle(item)}>
              {CLAIM_INFO_LABELS[item]}
            </CheckRow>
          ))}
        </Group>
        <FormField of={form} name="text" label="Комментарий" multiline maxLength={2800} />
      </Form>
    </Section>
  );
}
