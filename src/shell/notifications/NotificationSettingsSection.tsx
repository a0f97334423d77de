/*
 * Loads the user's notification settings and saves each change at once with a PUT. The switches
 * and the digest hour share one change, so while one is being saved the others are disabled or
 * told that it is busy. Switches show what is on, whereas the server keeps what is muted, hence
 * the negations.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { hasKept, holds } from "@/core/taken";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SwitchRow } from "@/ui/SwitchRow";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { type NotificationSettings, notificationSettings, SETTINGS_PATH } from "./notificationQueries";
import { ShiftDigestSetting } from "./ShiftDigestSetting";

interface SettingsChange {
  /** All that shall be muted. */
  muted: string[];
  /**
   * The switches leave it out; the digest setting sends a number, or null to turn the digest off.
   */
  shiftDigestHour?: number | null;
}

/** Which notifications the user gets, and when the digest of his shift comes. */
export function NotificationSettingsSection() {
  const { text } = useTheme();
  const { data: settings } = useQuery(notificationSettings());
  const save = useChange({
    send: (body: SettingsChange) => api<NotificationSettings>(SETTINGS_PATH, { method: "PUT", body }),
    // The settings match the change when an item is muted exactly if its code is in the list sent.
    // An item muted beyond that list fails the comparison as well.
    taken: ({ muted, shiftDigestHour }) =>
      holds(
        notificationSettings(),
        (now) =>
          now.items.every((item) => item.muted === muted.includes(item.code)) &&
          hasKept(now, { shiftDigestHour }),
      ),
  });
  // Without loaded settings nothing can be changed, so no save starts from an unknown list.
  if (!settings) return null;
  // The hour also serves as the key of the digest setting: a newly saved hour mounts it afresh,
  // with a form that starts from that hour.
  const { items, shiftDigestHour = null } = settings;
  // The body carries the whole list, not a difference. With A and B muted, switching A on sends
  // [B], and switching C off sends [A, B, C].
  const muted = items.filter((item) => item.muted).map(({ code }) => code);
  return (
    <Section title="Уведомления">
      <Text style={text.caption}>
        Новая заявка, возврат, приёмка работ приходят всегда. Сводки и напоминания можно отключить.
      </Text>
      <ShiftDigestSetting
        key={shiftDigestHour}
        saved={shiftDigestHour}
        busy={save.busy}
        save={(hour) => save.run({ muted, shiftDigestHour: hour })}
      />
      <PrimaryButton secondary title="Последняя сводка" onPress={() => router.push("/notification-digest")} />
      <View style={styles.switches}>
        {items.map(({ code, label, hint, muted: isMuted }) => (
          <SwitchRow
            key={code}
            label={label}
            hint={hint}
            value={!isMuted}
            disabled={save.busy}
            onChange={(isOn) =>
              save.run({ muted: isOn ? muted.filter((other) => other !== code) : [...muted, code] })
            }
          />
        ))}
      </View>
    </Section>
  );
}

const styles = StyleSheet.create({ switches: { gap: spacing.sm } });
