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
import { useMinute } from "@/ui/useMinute";
import { OfferScopeSummary } from "../OfferScopeSummary";
import { exchangeAvailability, exchangeKeys, exchangeListing } from "../queries";
import { OfferForm } from "./OfferForm";

const WITHDRAW = {
  title: "Отозвать отклик?",
  text: "Заказчик больше не увидит ваше предложение.",
  yes: "Отозвать",
  destructive: true,
};

/** What the company offers for a listing, or may offer. */
export function OfferBlock({ listing }: { listing: ExchangeListing }) {
  const { myOffer, open } = listing;
  const active = myOffer?.status === "ACTIVE" ? myOffer : null;
  const [edits, setEdits] = useState(!active);
  const { data: availability } = useQuery(exchangeAvailability());

  if (myOffer?.contractorRequest) return <Won offer={myOffer} request={myOffer.contractorRequest} />;
  if (!open) {
    const outcome = myOffer
      ? `${formatRub(myOffer.price)} — ${OFFER_STATUS_LABELS[myOffer.status].toLowerCase()}`
      : "Приём откликов закрыт";
    return (
      <Section title="Ваш отклик">
        <Lines of={[outcome]} />
      </Section>
    );
  }
  if (active && !edits) return <Sent offer={active} listing={listing} edit={setEdits} />;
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
        listing={listing}
        initial={active}
        onDone={() => setEdits(false)}
        onCancel={active ? () => setEdits(false) : undefined}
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
  edit(edits: boolean): void;
}

function Sent({ offer, listing: { id, customer }, edit }: SentProps) {
  const { text } = useTheme();
  const { price, startAt, durationHours, scope, comment } = offer;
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
        <PrimaryButton secondary title="Изменить" onPress={() => edit(true)} />
        <ChangeButton
          secondary
          title="Отозвать"
          ask={() => WITHDRAW}
          send={() => api(at("exchange", "listings", id, "offer"), { method: "DELETE" })}
          taken={() => becomes(exchangeListing(id), ({ myOffer }) => myOffer?.status !== "ACTIVE")}
          refresh={[exchangeKeys.all]}
          refused={["Не получилось", "Отклик не отозван"]}
          done={() => edit(true)}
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
