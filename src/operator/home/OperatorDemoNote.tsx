/*
 * Shows a visitor of the demo what an operator can do in the app, with a link to the web page for
 * fleet owners.
 */
import type { Href } from "expo-router";
import { webUrl } from "@/core/server";
import { Banner } from "@/ui/Banner";
import { Lines } from "@/ui/Lines";

/**
 * The numbers are part of the texts, so a step that is added or moved needs the others renumbered
 * by hand.
 */
const STEPS = [
  "1. «Мои машины» — что с каждой: работает, стоит или в ремонте, кто чинит и к какому сроку.",
  "2. «Сообщить о поломке» — описание и фото с места: диспетчер парка сразу видит и заводит заявку.",
  "3. Осмотр перед сменой и моточасы — без звонков и бумажного журнала.",
];

/** To a visitor who looks around as an operator. */
export function OperatorDemoNote() {
  return (
    <Banner
      tone="info"
      title="Демо — только просмотр"
      body="Так выглядит приложение машиниста у собственника техники. Действия недоступны."
    >
      <Lines of={STEPS.map((step) => ({ text: step, kind: "secondary" }))} />
      <Lines
        of={[
          {
            text: "Свой парк в КАЛВОР — для собственников техники →",
            to: `${webUrl()}/fleet-owners?from=demo` as Href,
          },
        ]}
      />
    </Banner>
  );
}
