/*
 * Shows one digest of a shift: the one named by the route's id, or the latest without an id. The
 * loaded summary gives the title and its items become entries, each of which may lead to the
 * screen it is about.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import type { NotificationItem } from "@/model/notifications/notifications";
import { formatDateTime } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { shiftDigest } from "./notificationQueries";
import { notificationTarget } from "./notificationTarget";
import { hasScreen, openTarget } from "./openTarget";

/** What of a shift could wait until its end. */
export function ShiftDigestScreen() {
  const { text } = useTheme();
  const { id } = useLocalSearchParams<{ id?: string }>();
  // Two kinds of emptiness are told apart below: no summary means that there is no digest yet,
  // while a summary without items is a digest with no events to show.
  const digest = useQuery(shiftDigest(id));
  return (
    <Screen>
      <Loaded of={digest} wait="Загрузка…" retry="Повторить загрузку">
        {({ summary, items }) =>
          summary ? (
            <Section title={formatDateTime(summary.createdAt)}>
              {items.length === 0 && <Text style={text.secondary}>Нет доступных событий</Text>}
              <Entries of={items}>{(item) => <Event of={item} />}</Entries>
            </Section>
          ) : (
            <Text style={text.secondary}>Сводок пока нет</Text>
          )
        }
      </Loaded>
    </Screen>
  );
}

function Event({ of: item }: { of: NotificationItem }) {
  const queries = useQueryClient();
  // The item itself is read as notification data. Its title can be pressed only if a target is
  // found and the app has a screen for it; otherwise it stays plain text.
  const target = notificationTarget(item);
  return (
    <Lines
      of={[
        {
          text: item.title,
          press: target && hasScreen(target) ? () => openTarget(queries, target) : undefined,
        },
        { text: item.body, kind: "secondary" },
        { text: formatDateTime(item.createdAt), kind: "caption" },
      ]}
    />
  );
}
