/*
 * Shows a set of server photos in a modal over the whole screen, as pages of a horizontal list.
 * The window's width is both the size of a page and the layout given to the list, so it can start
 * at any photo without measuring the ones before it. Scrolling reports its offset back, and from
 * that comes the position, which serves the counter at the top and does not move the list.
 */
import { useState } from "react";
import { FlatList, Modal, StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { AuthImage } from "./AuthImage";

/** A photo of the server as the records give it. */
export interface ServerPhoto {
  /**
   * Key of the page in the list, so it has to be unique among the photos shown together.
   */
  id: string;
  url: string;
}

interface Props {
  photos: readonly ServerPhoto[];
  /** Which photo shows first, from 0. */
  start: number;
  /**
   * Called by the cross and by the system's request to close, such as Android's back button. The
   * modal stays visible until the owner stops rendering it.
   */
  onClose(): void;
}

/** Photos over the whole screen, one per page. */
export function PhotoViewer({ photos, start, onClose }: Props) {
  const { text } = useTheme();
  const { width, height } = useWindowDimensions();
  const { top } = useSafeAreaInsets();
  // Takes `start` on mounting only; a later value would not move the counter.
  const [position, setPosition] = useState(start);

  // Takes the nearest page, but only when the offset lies less than a point from it. At a width of
  // 400, an offset of 800 gives page 2 and the counter reads 3, while 500 rounds to page 1, is 100
  // away and changes nothing.
  const follow = (offset: number) => {
    const page = Math.round(offset / width);
    // Between two pages a swipe is still under way.
    if (Math.abs(offset - page * width) < 1) setPosition(page);
  };

  return (
    <Modal
      visible
      transparent
      animationType="fade"
      statusBarTranslucent
      aria-label="Просмотр фото"
      onRequestClose={onClose}
    >
      <View style={styles.screen}>
        <FlatList
          data={photos}
          keyExtractor={(photo) => photo.id}
          renderItem={({ item }) => (
            <AuthImage
              url={item.url}
              thumb={false}
              fit="contain"
              accessibilityLabel="Фото на весь экран"
              style={{ width, height, backgroundColor: BLACK }}
            />
          )}
          horizontal
          pagingEnabled
          showsHorizontalScrollIndicator={false}
          initialScrollIndex={start}
          getItemLayout={(_, index) => ({ length: width, offset: width * index, index })}
          initialNumToRender={1}
          windowSize={3}
          onScroll={({ nativeEvent }) => follow(nativeEvent.contentOffset.x)}
        />
        <View style={[styles.top, { top: Math.max(top, spacing.xl) }]}>
          <Text style={[text.body, styles.white]}>{`${position + 1} из ${photos.length}`}</Text>
          <Tap aria-label="Закрыть" onPress={onClose} style={styles.close}>
            <Text style={[text.heading, styles.white]}>✕</Text>
          </Tap>
        </View>
      </View>
    </Modal>
  );
}

/**
 * Has to stand above the styles, which read it while the module loads.
 */
const BLACK = "#000";

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: BLACK },
  top: {
    position: "absolute",
    left: spacing.lg,
    right: spacing.lg,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
  },
  white: { color: "#fff" },
  close: { minWidth: TAP_SIZE, minHeight: TAP_SIZE, alignItems: "center", justifyContent: "center" },
});
