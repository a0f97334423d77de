/*
 * Shows how soon notifications reach this phone and lets the user try it out. The time of the last
 * background check and the push state are read on focus and again after a check made by hand, and
 * the texts and warnings are derived from that one reading. Two buttons test the way: one checks
 * at once and reports in place, the other asks the server for a test notification that is to
 * arrive while the app is closed. The last button opens the settings in which the phone's limits
 * are lifted.
 */
import { useFocusEffect } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { checkNotifications, lastBackgroundCheck } from "@/core/notifyCheck";
import { type RustorePushState, rustorePushState } from "@/core/push";
import { tell } from "@/device/dialogs";
import { openAppSettings } from "@/device/links";
import { mayNotify } from "@/device/notifications";
import { checkAgeLabel } from "@/model/staff/phoneChecks";
import { ChangeButton } from "@/ui/ChangeButton";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";

/**
 * Names the title of the settings button at the bottom of the section, so the two texts have to
 * change together. It is shown whatever the push state is.
 */
const ALLOW =
  "Чтобы телефон их не задерживал, разрешите КАЛВОР уведомления и работу в фоне: «Открыть настройки КАЛВОР» → «Батарея» → «Без ограничений».";

/**
 * The Record makes the compiler ask for an entry when a push state is added. The null of "off"
 * becomes an empty text in the list of lines.
 */
const PUSH_LINES: Record<RustorePushState, string | null> = {
  off: null,
  connected: "Push RuStore: подключён — уведомления приходят сразу",
  unavailable:
    "Push RuStore: недоступен — установите RuStore и войдите в него, иначе уведомления приходят раз в 15–30 минут",
};

/** How notifications reach this phone, and two ways to try it. */
export function NotificationDelivery() {
  const { text } = useTheme();
  // The three values are set together, so the age of the check is measured against the moment it
  // was read and not against a later render. Until the first reading there is no time, only the
  // push state.
  const [found, setFound] = useState({ at: null as Date | null, now: new Date(), push: rustorePushState() });
  // A reading that fails leaves the previous one on the screen.
  const look = () =>
    lastBackgroundCheck().then(
      (last) => setFound({ at: last, now: new Date(), push: rustorePushState() }),
      () => {},
    );
  useFocusEffect(() => {
    // The promise is not returned, because a focus effect may give back nothing but a cleanup
    // function.
    void look();
  });
  const age = checkAgeLabel(found.at, found.now);
  return (
    <Section title="Уведомления о заявках">
      <View style={styles.state}>
        <Text style={text.secondary}>
          {found.push === "connected"
            ? "Уведомления приходят сразу, даже когда приложение закрыто."
            : "Приходят раз в 15–30 минут, даже когда приложение закрыто."}{" "}
          {ALLOW}
        </Text>
        <Lines
          of={[
            { text: `Фоновая проверка: ${age.text}`, tone: age.late ? "warn" : undefined },
            {
              text: PUSH_LINES[found.push] ?? "",
              kind: found.push === "connected" ? "secondary" : "caption",
            },
            age.late && {
              text: "Телефон откладывает проверку — уведомления задерживаются. Разрешите работу в фоне в настройках ниже.",
              kind: "secondary",
            },
          ]}
        />
      </View>
      <CheckNow done={look} />
      <ChangeButton
        secondary
        title="Проверить при закрытом приложении"
        send={() => api(at("notifications", "test"), { method: "POST" })}
        taken="repeatable"
        done={() =>
          void tell(
            "Проверка уведомлений",
            "Через 2 минуты придёт уведомление «Проверка уведомлений». Закройте приложение (смахните из списка открытых) и ждите. Пришло на экран — уведомления о заявках будут приходить. Не пришло за 20 минут — разрешите работу в фоне в настройках телефона.",
          )
        }
      />
      <PrimaryButton
        secondary
        title="Открыть настройки КАЛВОР"
        onPress={() => void openAppSettings().catch(() => {})}
      />
    </Section>
  );
}

/** Looks for notifications at once and says what came of it. */
function CheckNow({ done }: { done(): void }) {
  const { text } = useTheme();
  // Empty until the first check has ended, which keeps the text below the button away.
  const [result, setResult] = useState("");
  const check = useChange({
    // A failed check becomes a text here, so it reaches the user by the same way as a count does.
    send: () =>
      checkNotifications().then(resultOf, () => "Не удалось связаться с КАЛВОР — проверьте интернет"),
    taken: "onPhone",
    // Besides showing the result, the caller's reading is repeated, so the lines above the button
    // are brought up to date as well.
    done: (found) => {
      setResult(found);
      done();
    },
  });
  return (
    <Group gap="sm">
      <PrimaryButton
        secondary
        title={check.busy ? "Проверяем…" : "Проверить сейчас"}
        disabled={check.busy}
        onPress={check.run}
      />
      {!!result && (
        <Text aria-live="polite" style={text.secondary}>
          {result}
        </Text>
      )}
    </Group>
  );
}

/**
 * Both null and 0 mean that nothing new was shown. With 3, the text reads "Показано в шторке: 3"
 * if the phone allows notifications, and otherwise says that they are forbidden.
 */
async function resultOf(shown: number | null): Promise<string> {
  if (!shown) return "Новых уведомлений нет — всё, что пришло, уже видно в приложении";
  // The phone takes them all the same, and drops them.
  return (await mayNotify())
    ? `Показано в шторке: ${shown}`
    : "Телефон не показал новых уведомлений: они запрещены. Разрешите их в настройках ниже";
}

const styles = StyleSheet.create({ state: { gap: spacing.sm } });
