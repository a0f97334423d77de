/*
 * Carries the talks on a faster delivery of offered parts, for both sides in one component.
 * expediteSteps decides which of three things the viewer may do: request, answer or decide. Each
 * opens its own form or buttons, and all of them send through one shared change. The rules that
 * build bodies and name what is missing live in expediteRules, while the forms here only join them
 * to fields.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import type { BuyerExpedite, SellerExpedite } from "@/model/parts/expedites";
import type { PartOffer } from "@/model/parts/quoteRecords";
import { numberError } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dayError } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { refusalLacks } from "@/ui/tooShort";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import {
  type AskedLine,
  expeditedLines,
  expediteLines,
  expediteSteps,
  expediteTexts,
  hasStepped,
  proposalBody,
  requestBody,
  termsLack,
  unavailableBody,
} from "./expediteRules";
import { marketQuote, partQuote } from "./queries";

/**
 * The body of either side's move; the side itself is told by the path it is sent to.
 */
type Step = BuyerExpedite | SellerExpedite;

interface Props {
  /** The price request's. */
  id: string;
  offer: PartOffer;
  lines: readonly AskedLine[];
  seller?: boolean;
  editable: boolean;
  /** The day on which the parts are needed. */
  deadline?: string | undefined;
}

/** A buyer asks for some of the offered parts earlier, the seller names his terms, and the buyer decides. */
export function PartExpedite({ id, offer, lines, seller = false, editable, deadline }: Props) {
  const { text } = useTheme();
  const { expedite } = offer;
  const { mayRequest, mayDecide, mayAnswer } = expediteSteps(offer, { seller, editable });
  // A new state closes the buyer's form, and starts the seller's afresh. What was refused stays to be read.
  const state = expedite?.revision ?? offer.updatedAt;
  // Holds the state in which the form was opened, not a plain flag. If it was opened in revision
  // "a" and the data moves on to "b", the two differ and the form is closed without any effect to
  // reset it.
  const [openedIn, setOpenedIn] = useState<string | null>(null);
  const isAsking = mayRequest && openedIn === state;
  // Shared by both forms and both decision buttons, so a running request or a refusal is known to
  // all of them.
  const change = useChange<Step>({
    send: (body) => {
      // The seller is addressed through the price request alone, as he has one offer there; the
      // buyer must name which offer he means.
      const path = seller
        ? at("parts-market", id, "offer", "expedite")
        : at("part-quotes", id, "offers", offer.id, "expedite");
      return api(path, { method: "PUT", body });
    },
    // Each side looks in its own query: the seller's holds his offer as myOffer, the buyer's holds
    // a list to search. hasStepped then compares the offer as it is now with the one from before
    // the step.
    taken: (step) =>
      seller
        ? taken(marketQuote(id), (now, before) => hasStepped(step, now.myOffer, before?.myOffer))
        : taken(partQuote(id), (now, before) => {
            // This inner id is the offer's and hides the outer one, which is the price request's.
            const same = ({ id }: PartOffer) => id === offer.id;
            return hasStepped(step, now.offers.find(same), before?.offers.find(same));
          }),
    refused: "here",
  });
  // Must stay below the hooks. Without an expedite there is something to show only to a viewer who
  // may request one.
  if (!expedite && !mayRequest) return null;
  const form = { offer, lines, deadline, change };
  // The refusal is shown here only while no form is open, since an open form is given the change
  // itself. Both decisions send the revision on screen, which ties them to the terms the buyer has
  // read. The state as key makes React build a form anew when the state changes.
  const content = (
    <>
      <Group>
        <Text style={text.label}>Ускоренная поставка</Text>
        {expedite && <Lines of={expediteLines(expedite, lines)} />}
      </Group>
      {!isAsking && !mayAnswer && <Failure of={[change]} />}
      {mayRequest && !isAsking && (
        <PrimaryButton secondary title="Запросить ускорение" onPress={() => setOpenedIn(state)} />
      )}
      {isAsking && <RequestForm key={state} {...form} />}
      {mayAnswer && <AnswerForm key={state} {...form} />}
      {mayDecide && expedite && (
        <>
          <PrimaryButton
            title="Согласовать ускорение"
            busy={change.busy}
            onPress={() => change.run({ action: "ACCEPT", revision: expedite.revision })}
          />
          <PrimaryButton
            secondary
            title="Отклонить ускорение"
            disabled={change.busy}
            onPress={() => change.run({ action: "DECLINE", revision: expedite.revision })}
          />
        </>
      )}
    </>
  );
  // The buyer has it in the offer's card.
  return seller ? <Section awaits={mayAnswer}>{content}</Section> : <Group gap="lg">{content}</Group>;
}

interface FormProps extends Pick<Props, "offer" | "lines" | "deadline"> {
  change: Change<Step>;
}

function RequestForm({ offer, lines, deadline, change }: FormProps) {
  // The same lines feed the starting texts, the body, the list of what is missing and the fields,
  // so they must not be worked out separately.
  const offered = expeditedLines(offer, lines, false);
  // The date starts from an earlier request if there was one, otherwise from the day the parts are
  // needed.
  const form = useForm(expediteTexts(offered, offer.expedite?.requested.on ?? deadline, false));
  return (
    <Form
      of={form}
      body={(typed): Step | undefined => requestBody(typed, offered, offer.updatedAt)}
      lacks={(typed) => termsLack(typed, offered)}
      change={change}
      save="Отправить запрос ускорения"
    >
      <TermsFields of={form} lines={offered} />
    </Form>
  );
}

/**
 * Gives the seller two ways out of one form: to propose terms or to declare the expedite
 * unavailable. Both send the revision he is answering.
 */
function AnswerForm({ offer, lines, change }: FormProps) {
  const { revision = "", requested } = offer.expedite ?? {};
  const asked = expeditedLines(offer, lines, true);
  const form = useForm(expediteTexts(asked, requested?.on, true));
  return (
    <Form
      of={form}
      body={(typed): Step | undefined => proposalBody(typed, asked, revision)}
      lacks={(typed) => termsLack(typed, asked)}
      change={change}
      save="Предложить условия"
      other={{
        title: "Ускорение недоступно",
        body: (typed) => unavailableBody(typed, revision),
        // A refusal is held back only for its note; the date, quantities and surcharge may stay
        // unfilled.
        lacks: ({ note }) => refusalLacks(note),
      }}
    >
      <TermsFields of={form} lines={asked} />
      <FormField
        of={form}
        name="surcharge"
        label="Доплата за доставку, ₽"
        keyboardType="decimal-pad"
        error={({ surcharge }) => numberError(surcharge, { hundredths: true, most: 1_000_000 })}
      />
      <FormField of={form} name="note" label="Комментарий поставщика" maxLength={500} />
    </Form>
  );
}

interface TermsProps {
  of: FormStore;
  /**
   * Shown as the field's placeholder only; the field's value comes from the form.
   */
  lines: readonly (AskedLine & { suggested: number })[];
}

/**
 * Each quantity field is named by its line's id and lies in the same form as "on", so typed[id]
 * finds a line's quantity. Both forms share these fields, which keeps the buyer's request and the
 * seller's proposal alike.
 */
function TermsFields({ of: form, lines }: TermsProps) {
  return (
    <>
      <DateField
        of={form}
        name="on"
        label="Дата ускоренной поставки"
        error={({ on }) => dayError(on ?? "")}
      />
      {lines.map(({ id, name, suggested }) => (
        <FormField
          key={id}
          of={form}
          name={id}
          label={`${name} · количество`}
          keyboardType="decimal-pad"
          placeholder={`всего — ${formatNumber(suggested)}`}
          error={(typed) => numberError(typed[id], { positive: true, most: 1_000_000 })}
        />
      ))}
    </>
  );
}
