/*
 * Two fixed banners for demo use: one guides a visitor who can only look around, the other warns
 * that a demo company's data is invented and may be reset. Neither takes props or decides when it
 * is shown; that is up to whoever renders it.
 */
import type { Href } from "expo-router";
import { Text } from "react-native";
import { webUrl } from "@/core/server";
import { Banner } from "@/ui/Banner";
import { Lines } from "@/ui/Lines";
import { useTheme } from "@/ui/theme";

/**
 * Each text doubles as its React key, so no two steps may read the same.
 */
const STEPS = [
  "1. Откройте заявку из списка ниже — ход работ, фото, что нужно сделать.",
  "2. В карточке — «Похожие ремонты»: что делали в прошлый раз на этой машине.",
  "3. «Профиль» → «Моя работа» — итоги месяца и место среди инженеров.",
];

/** To a visitor who looks around without an account of his own. */
export function DemoNote() {
  const { text } = useTheme();
  return (
    <Banner
      tone="info"
      title="Демо — только просмотр"
      body="Так выглядит приложение инженера на демо-заявках. Действия недоступны."
    >
      {STEPS.map((step) => (
        <Text key={step} style={text.secondary}>
          {step}
        </Text>
      ))}
      <Lines of={[{ text: "Как это работает — на сайте →", to: `${webUrl()}/engineers` as Href }]} />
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
