import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from "react-native";
import { LocalImage } from "@/media/LocalImage";
import { type QueuedPhoto, queueItemLabel } from "@/sync/uploadQueue";
import { FONT } from "@/ui/fonts";
import { palettes } from "@/ui/palettes";
import { Tap } from "@/ui/Tap";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";

/** The side of a photo in a row of thumbnails. */
export const THUMB_SIZE = 104;

interface Props {
  item: QueuedPhoto;
  onRetry(): void;
  onDiscard(): void;
  /** Size and shape, when it doesn't stand in a row of thumbnails. */
  style?: StyleProp<ViewStyle>;
}

const HINTS: Partial<Record<QueuedPhoto["status"], string>> = {
  failed: "Нажмите для повтора · удерживайте — удалить",
  waiting: "Нажмите — отправить сейчас",
};

/** A photo that is still on the phone, with what becomes of it. */
export function QueuedThumb({ item, onRetry, onDiscard, style }: Props) {
  const { colors } = useTheme();
  const isLarge = useLargeText();
  const state = queueItemLabel(item);
  const hint = HINTS[item.status];
  return (
    <Tap
      role="button"
      aria-label={hint ? `${state}. ${hint}` : state}
      testID={`queued-photo-${item.status}`}
      onPress={hint ? onRetry : undefined}
      onLongPress={onDiscard}
      style={[
        styles.thumb,
        { backgroundColor: colors.iron },
        style ?? [styles.inRow, isLarge && styles.roomy],
      ]}
    >
      <LocalImage uri={item.uri} style={styles.image} />
      <View style={[styles.strip, { backgroundColor: item.status === "failed" ? REFUSED : INK }]}>
        <Text maxFontSizeMultiplier={MOST_GROWN} style={[styles.text, styles.state]}>
          {state}
        </Text>
        {hint && (
          <Text maxFontSizeMultiplier={MOST_GROWN} style={styles.text}>
            {hint}
          </Text>
        )}
      </View>
    </Tap>
  );
}

// The same in both schemes: the strip lies on a photo.
const INK = palettes.dark.void;
/** The dark scheme's red is too light for white letters. */
const REFUSED = palettes.light.crit;

/** Larger letters would not fit on a photo. */
const MOST_GROWN = 1.5;

const styles = StyleSheet.create({
  inRow: { width: THUMB_SIZE, height: THUMB_SIZE, borderRadius: radius.md },
  roomy: { width: THUMB_SIZE * 1.5, height: THUMB_SIZE * 1.5 },
  thumb: { justifyContent: "flex-end", overflow: "hidden" },
  image: { ...StyleSheet.absoluteFill, opacity: 0.45 },
  strip: { maxHeight: "100%", overflow: "hidden", padding: spacing.xs },
  text: { fontFamily: FONT.body, fontSize: 11, lineHeight: 13, color: "#fff" },
  state: { fontFamily: FONT.bodySemi, fontSize: 12, lineHeight: 14 },
});
