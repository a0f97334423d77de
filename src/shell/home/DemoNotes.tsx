/*
 * Draws the two banners of the demo: one explains the view-only app to a visitor and leads him to
 * registration, the other warns that the data are made up and may be reset.
 */
import { type Href, router } from "expo-router";
import { webUrl } from "@/core/server";
import { useSession } from "@/core/session";
import { Banner } from "@/ui/Banner";
import { Lines } from "@/ui/Lines";
import { startOver } from "@/ui/startOver";
import { useChange } from "@/ui/useChange";

const STEPS = [
  "1. Откройте заявку из списка ниже — ход работ, фото, что нужно сделать.",
  "2. В карточке — «Похожие ремонты»: что делали в прошлый раз на этой машине.",
  "3. «Профиль» → «Моя работа» — итоги месяца и место среди инженеров.",
];

/** To a visitor who looks around without an account of his own. */
export function DemoNote() {
  const { signOut } = useSession();
  // The visitor's demo session has to end before he registers, so the change itself is signOut and
  // the navigation waits in done.
  const register = useChange({
    send: signOut,
    taken: "signsIn",
    // The order matters: startOver goes to login first, then registration is pushed on top of it.
    // Swapped, startOver would have the last word.
    done: () => {
      startOver("/login");
      router.push("/register?mode=SOLO_ENGINEER&from=demo");
    },
  });
  return (
    <Banner
      tone="info"
      title="Демо — только просмотр"
      body="Так выглядит приложение инженера на демо-заявках. Действия недоступны."
    >
      <Lines of={STEPS.map((step) => ({ text: step, kind: "secondary" }))} />
      <Lines
        of={[
          { text: "Свои заявки — зарегистрироваться как сервисный инженер →", press: register.run },
          { text: "Как это работает — на сайте →", to: `${webUrl()}/engineers` as Href },
        ]}
      />
    </Banner>
  );
}

export function DemoCompanyNote() {
  return (
    <Banner
      tone="warn"
      title="Демо-стенд"
      body="Организации и данные вымышленные, изменения могут быть сброшены. Рабочие данные сюда не вносите."
    />
  );
}
