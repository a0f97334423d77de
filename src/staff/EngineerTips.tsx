/*
 * Shows a short series of tips in a sheet to an engineer who has no stored mark of having seen
 * them. `EngineerTips` reads the mark for the user and decides whether the sheet is due, and
 * `Tips` leads through the pages. Finishing and skipping both end in the same `close`, which hides
 * the sheet and writes the mark.
 */
import { useEffect, useState } from "react";
import { ScrollView, StyleSheet, Text, View } from "react-native";
import { readSecret, writeSecret } from "@/device/secrets";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Sheet } from "@/ui/Sheet";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";

/**
 * Titles must differ from each other: they are the keys of the dots and also tell which dot is
 * lit.
 */
const PAGES = [
  {
    title: "Новая заявка",
    text: "Придёт уведомлением и появится сверху главной. Нажмите «Принять», чтобы взять заявку. В Парке фактический выезд отмечается отдельной кнопкой «Выехал». Если нет связи, принятие сохранится и отправится позже.",
  },
  {
    title: "На объекте — четыре стороны",
    text: "После «Прибыл на объект» снимите машину спереди, справа, сзади и слева — до начала работ. Без этих фото «Завершить работы» не нажать. В гарантии с заменой — ещё неисправный и новый узел.",
  },
  {
    title: "Чек-лист и сдача работ",
    text: "Заявка по шаблону — в карточке «Чек-лист»: отмечайте шаги по ходу, отметки уйдут в отчёт. Сдача: фотоотчёт, что сделано (можно надиктовать), часы, запчасти, подпись заказчика пальцем. Вернули на доработку — сверху жёлтая плашка с причиной.",
  },
  {
    title: "Отпуск или больничный",
    text: "«Профиль» → «Мои отпуска» → «Попросить отпуск или больничный»: вид, даты, комментарий. Диспетчер подтвердит или откажет — придёт уведомление; заявки на эти дни он переназначит.",
  },
] as const;

/**
 * The id is part of the name, so a second engineer on the same phone gets the tips as well.
 */
const flagOf = (userId: string) => `kalvor.engineerTips.${userId}`;

/** Introduces an engineer to his work, once on each phone. */
export function EngineerTips({ userId }: { userId: string }) {
  // Holds the user's id and not just a yes, so that after a change of user the old result can't
  // open the sheet for the new one.
  const [dueFor, setDueFor] = useState<string | null>(null);
  useEffect(() => {
    // A read that finishes after the user has changed or the component has gone is ignored.
    let isCurrent = true;
    readSecret(flagOf(userId)).then(
      (seen) => {
        // A missing mark makes the tips due. A read that fails leaves them hidden, as it can't
        // tell whether they were seen.
        if (isCurrent && !seen) setDueFor(userId);
      },
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [userId]);
  if (dueFor !== userId) return null;
  const close = () => {
    // The sheet closes without waiting for the write. If that fails, the tips come up again the
    // next time the mark is read.
    setDueFor(null);
    writeSecret(flagOf(userId), "1").catch(() => {});
  };
  // The key makes another user start from the first page.
  return <Tips key={userId} close={close} />;
}

function Tips({ close }: { close(): void }) {
  const { colors, text } = useTheme();
  const [place, setPlace] = useState(0);
  // `place` counts from 0 and stops at the last page, where the button closes the sheet instead of
  // adding one. The first page is the fallback for an index outside the list.
  const page = PAGES[place] ?? PAGES[0];
  const isLast = place === PAGES.length - 1;
  return (
    <Sheet label="Как работать в КАЛВОР" close={close}>
      <Text style={text.label}>
        {place + 1} из {PAGES.length}
      </Text>
      <Text role="heading" style={text.title}>
        {page.title}
      </Text>
      {/* With large letters a page is longer than a small phone. */}
      <ScrollView key={place} style={styles.text}>
        <Text style={text.body}>{page.text}</Text>
      </ScrollView>
      <View aria-hidden style={styles.dots}>
        {PAGES.map(({ title }) => (
          <View
            key={title}
            style={[styles.dot, { backgroundColor: title === page.title ? colors.blaze : colors.plate }]}
          />
        ))}
      </View>
      <PrimaryButton
        title={isLast ? "Понятно" : "Дальше"}
        onPress={isLast ? close : () => setPlace(place + 1)}
      />
      {!isLast && (
        <Tap onPress={close} style={styles.skip}>
          <Text style={text.secondary}>Пропустить</Text>
        </Tap>
      )}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  text: { flexGrow: 0, flexShrink: 1 },
  dots: { flexDirection: "row", justifyContent: "center", gap: spacing.sm },
  dot: { width: 8, height: 8, borderRadius: 4 },
  skip: { minHeight: TAP_SIZE, alignItems: "center", justifyContent: "center" },
});
