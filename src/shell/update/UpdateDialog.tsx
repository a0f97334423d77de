/*
 * Draws the modal that follows an update through downloading, the installer and failure. It holds
 * no state of its own: the buttons call the start and stop handed in, and the next stage arrives
 * as a prop. UpdateCheck mounts it only while the stage is not idle, which is why the modal is
 * always visible and has no branch for idle.
 */
import { Modal, StyleSheet, Text, View } from "react-native";
import type { AppRelease } from "@/core/appVersion";
import { openLink } from "@/device/links";
import { ErrorText } from "@/ui/ErrorText";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing, useTheme } from "@/ui/theme";
import { progressText } from "./updateRules";
import type { UpdateStage } from "./useUpdateDownload";

interface Props {
  /**
   * While downloading, share is a fraction of the whole: 0.25 draws the bar at 25%.
   */
  stage: UpdateStage;
  /**
   * When null, the heading has no version and a failure offers neither a retry nor the browser,
   * since both need the release; closing still works.
   */
  latest: AppRelease | null;
  start(release: AppRelease): void;
  /**
   * Serves the cancel and close buttons alike, and also Android's back button through
   * onRequestClose, so it is called in any stage shown here.
   */
  stop(): void;
}

/** Follows a new version from its download to Android's installer. */
export function UpdateDialog({ stage, latest, start, stop }: Props) {
  const { colors, text } = useTheme();
  return (
    <Modal visible transparent animationType="fade" statusBarTranslucent onRequestClose={stop}>
      <View style={styles.shade}>
        <View style={[styles.box, { backgroundColor: colors.steel, borderColor: colors.iron }]}>
          <Text role="heading" style={text.heading}>
            Обновление {latest?.version}
          </Text>
          {stage.kind === "downloading" && (
            <>
              <Text style={text.body}>{progressText(latest?.sizeBytes, stage.share)}</Text>
              <View style={[styles.track, { backgroundColor: colors.plate }]}>
                <View
                  style={[styles.bar, { width: `${stage.share * 100}%`, backgroundColor: colors.blaze }]}
                />
              </View>
            </>
          )}
          {stage.kind === "installer" && (
            <Text style={text.body}>
              Нажмите «Установить» в окне Android. Если Android спросит разрешение на установку из этого
              источника — разрешите и вернитесь назад.
            </Text>
          )}
          {stage.kind === "failed" && (
            <>
              <ErrorText text={`${stage.reason}. Проверьте связь и повторите.`} />
              {latest && (
                <>
                  <PrimaryButton title="Повторить" onPress={() => start(latest)} />
                  <PrimaryButton
                    secondary
                    title="Скачать через браузер"
                    onPress={() => void openLink(latest.url).catch(() => {})}
                  />
                </>
              )}
            </>
          )}
          <PrimaryButton
            secondary
            title={stage.kind === "downloading" ? "Отмена" : "Закрыть"}
            onPress={stop}
          />
        </View>
      </View>
    </Modal>
  );
}

/**
 * The track hides its overflow so that the square bar inside is cut to the rounded ends; both need
 * the same height for the bar to fill it. The shade is black with some transparency, so the screen
 * behind stays faintly visible.
 */
const styles = StyleSheet.create({
  shade: { flex: 1, justifyContent: "center", padding: spacing.xl, backgroundColor: "#000B" },
  box: { gap: spacing.lg, padding: spacing.xl, borderWidth: 1, borderRadius: radius.lg },
  track: { height: 8, borderRadius: radius.md, overflow: "hidden" },
  bar: { height: 8 },
});
