/*
 * Decides what a contractor sees about its own offer on one listing: the won request, a closed
 * outcome, the sent offer, a pause notice or the form. `Offering` checks these cases in that
 * order, and the first that fits wins. It owns the form store and passes it to `OfferForm`, so
 * typed text belongs to this component and not to the form's view. The `end` callback raises a
 * counter used as React key, which drops the typed text and the edit mark together.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { OFFER_STATUS_LABELS } from "@/model/exchange/exchange";
import type { ExchangeListing, Offer } from "@/model/exchange/listings";
import { formatRub } from "@/model/money/roubles";
import { requestPath } from "@/model/requests/requestLinks";
import { withComma } from "@/model/text/decimals";
import { formatDateTimeIn } from "@/model/time/dates";
import { ChangeButton } from "@/ui/ChangeButton";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useMinute } from "@/ui/useMinute";
import { useRule } from "@/ui/useRule";
import { OfferScopeSummary } from "../OfferScopeSummary";
import { exchangeAvailability, exchangeKeys, exchangeListing } from "../queries";
import { OfferForm } from "./OfferForm";
import { hasTyped, offerTexts } from "./offerRules";

const WITHDRAW = {
  title: "Отозвать отклик?",
  text: "Заказчик больше не увидит ваше предложение.",
  yes: "Отозвать",
  destructive: true,
};

/** What the company offers for a listing, or may offer. */
export function OfferBlock({ listing }: { listing: ExchangeListing }) {
  // What was sent, or given up, leaves nothing typed behind.
  const [turn, setTurn] = useState(0);
  // A new key makes React mount a fresh `Offering`, so the form store and `edited` start over
  // without being cleared one by one. `end` serves both a finished sending and a cancelled change.
  return <Offering key={turn} listing={listing} end={() => setTurn((ended) => ended + 1)} />;
}

/**
 * The hooks all run before the first early return, as React requires the same hooks on each
 * render. A new hook has to go above those returns too.
 */
function Offering({ listing, end }: { listing: ExchangeListing; end(): void }) {
  const { myOffer, open } = listing;
  // An offer with another status, such as a withdrawn one, counts as none here: the form then
  // starts from the listing's wanted start and sends a new offer instead of a change.
  const active = myOffer?.status === "ACTIVE" ? myOffer : null;
  /** The offer that the user began to change, as it was then. */
  const [edited, setEdited] = useState<string | null>(null);
  const texts = offerTexts(listing, active);
  // A price is named for what it includes: a colleague's promises don't join it.
  const form = useForm(texts, true);
  // A colleague's offer takes the place of an empty form, but not of what somebody has begun to type.
  const isTyped = useRule(form, (typed) => hasTyped(typed, texts));
  // Until this query has answered, `availability` is undefined, so neither the pause notice nor
  // the departure line shows and the form can already be filled in.
  const { data: availability } = useQuery(exchangeAvailability());

  // Checked before `open`, so that a company that was chosen still gets the way to its request
  // once the listing takes no more offers.
  if (myOffer?.contractorRequest) return <Won offer={myOffer} request={myOffer.contractorRequest} />;
  if (!open) {
    // The company's own outcome goes before the general notice: with an offer, its price and the
    // status label in lower case are shown, and without one just that offers are closed.
    const outcome = myOffer
      ? `${formatRub(myOffer.price)} — ${OFFER_STATUS_LABELS[myOffer.status].toLowerCase()}`
      : "Приём откликов закрыт";
    return (
      <Section title="Ваш отклик">
        <Lines of={[outcome]} />
      </Section>
    );
  }
  // `edited` keeps the offer's `updatedAt` from the moment the change began. If a refetch then
  // brings a later `updatedAt`, the two differ and the form is told that the offer was replaced.
  // The same happens when a colleague's offer arrives while a new one is being typed: `edited` is
  // still null, which differs from the timestamp.
  if (active && !edited && !isTyped)
    return <Sent offer={active} listing={listing} edit={() => setEdited(active.updatedAt)} />;
  // The pause holds back new offers, while an active one can still be changed.
  if (availability?.paused && !active) {
    return (
      <Section title="Ваш отклик">
        <Lines of={["Новые отклики на паузе. Настройте доступность на бирже."]} />
      </Section>
    );
  }
  return (
    <>
      <Reminders listing={listing} availableFrom={availability?.availableFrom} />
      <OfferForm
        of={form}
        listing={listing}
        initial={active}
        isReplaced={edited !== active?.updatedAt}
        onDone={end}
        onCancel={active ? end : undefined}
      />
    </>
  );
}

type Request = NonNullable<Offer["contractorRequest"]>;

function Won({ offer, request: { id, number } }: { offer: Offer; request: Request }) {
  return (
    <Section title="Заявка ваша">
      <Lines
        of={[`Заказчик выбрал вас за ${formatRub(offer.price)}. Заявка ${number} появилась в вашем реестре.`]}
      />
      <PrimaryButton title={`Открыть ${number}`} onPress={() => router.push(requestPath(id))} />
    </Section>
  );
}

interface SentProps {
  offer: Offer;
  listing: ExchangeListing;
  edit(): void;
}

/**
 * Withdrawal is a DELETE on the listing's offer. It counts as done when the listing shows no
 * active `myOffer`, which covers both an offer that is gone and one that stays with another
 * status.
 */
function Sent({ offer, listing: { id, customer }, edit }: SentProps) {
  const { text } = useTheme();
  const { price, startAt, durationHours, scope, comment } = offer;
  // The start is shown in the customer's time zone, as it is in the form, so both screens name the
  // same hour.
  const start = formatDateTimeIn(startAt, customer.timeZone);
  return (
    <Section title="Ваш отклик">
      <Group>
        <Text style={text.heading}>{formatRub(price)}</Text>
        <Lines of={[`Начнёте ${start} · займёт ${withComma(durationHours)} ч`]} />
        {scope && <OfferScopeSummary scope={scope} />}
        <Lines
          of={[
            comment,
            { text: "Отклик ждёт подтверждения заказчика. Контакты пока скрыты.", kind: "caption" },
          ]}
        />
      </Group>
      <SideBySide buttons>
        <PrimaryButton secondary title="Изменить" onPress={edit} />
        <ChangeButton
          secondary
          title="Отозвать"
          ask={() => WITHDRAW}
          send={() => api(at("exchange", "listings", id, "offer"), { method: "DELETE" })}
          taken={() => becomes(exchangeListing(id), ({ myOffer }) => myOffer?.status !== "ACTIVE")}
          refresh={[exchangeKeys.all]}
          refused={["Не получилось", "Отклик не отозван"]}
        />
      </SideBySide>
    </Section>
  );
}

interface RemindersProps {
  listing: ExchangeListing;
  /** The company's nearest departure. */
  availableFrom: string | null | undefined;
}

function Reminders({ listing: { reserveRound, customer }, availableFrom }: RemindersProps) {
  const now = useMinute();
  // A departure that is missing, already past or exactly now gives false, and its line is left
  // out.
  const isAhead = !!availableFrom && Date.parse(availableFrom) > now.getTime();
  return (
    <Lines
      of={[
        reserveRound && { text: "Заказчик просит обновить цену и время выезда.", tone: "warn" },
        isAhead && `Ближайший выезд ${formatDateTimeIn(availableFrom, customer.timeZone)}`,
      ]}
    />
  );
}
