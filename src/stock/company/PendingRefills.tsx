/*
 * Lists the refills that wait for an answer, each as a card that opens its own screen. Loading,
 * failure and an empty list are left to Loaded, so the cards are built from an answer that has
 * arrived. The write right is handed down to the cards, where it changes the wording and not the
 * list.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import type { StockRefill } from "@/model/parts/stockRecords";
import { formatDateTime } from "@/model/time/dates";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { RecordRow } from "@/ui/RecordRow";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { pendingRefills } from "../queries";
import { refillLinesText } from "../refillTexts";

/** Vans that engineers want filled up. */
export function PendingRefills({ write }: { write: boolean }) {
  const { text } = useTheme();
  // The company's view asks for the same query, so its pull to refresh renews these cards too.
  const refills = useQuery(pendingRefills());
  return (
    <>
      <Text role="heading" style={[text.label, styles.caption]}>
        Ждут пополнения
      </Text>
      <Loaded
        of={refills}
        wait={<Spinner />}
        missing="Не удалось загрузить. Проверьте связь"
        retry="Повторить"
        empty="Запросов от инженеров нет."
      >
        {(all) => (
          <Group gap="sm">
            {all.map((refill) => (
              <RefillCard key={refill.id} refill={refill} write={write} />
            ))}
          </Group>
        )}
      </Loaded>
    </>
  );
}

/**
 * Both kinds of user go to the same route. Write changes just the last line and the hint, so that
 * screen has to tell them apart itself.
 */
function RefillCard({ refill, write }: { refill: StockRefill; write: boolean }) {
  const { id, warehouse, requestedBy, createdAt, note } = refill;
  const van = `«${warehouse.name}»`;
  // Used in the label and in the card's text, like the van and the lines, so that what is read
  // aloud matches what is seen. A new line on the card needs a place in the label as well. An
  // empty note is left out of both.
  const asked = formatDateTime(createdAt);
  const lines = refillLinesText(refill);
  return (
    <RecordRow
      aria-label={`Пополнение ${van} от ${requestedBy.fullName}, ${asked}: ${lines}${note ? `. Комментарий: ${note}` : ""}`}
      accessibilityHint={
        write ? "Открывает пополнение: отправить со склада или отклонить" : "Открывает запрос"
      }
      onPress={() => router.push(`/refill/${id}`)}
    >
      <Lines
        of={[
          `${van} · ${requestedBy.fullName}`,
          { text: asked, kind: "caption" },
          { text: lines, kind: "secondary" },
          note && { text: note, kind: "secondary" },
          { text: write ? "Пополнить или отклонить →" : "Подробнее →", tone: "blazeText" },
        ]}
      />
    </RecordRow>
  );
}

const styles = StyleSheet.create({ caption: { paddingTop: spacing.sm } });
