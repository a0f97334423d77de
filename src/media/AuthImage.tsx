import { useQuery } from "@tanstack/react-query";
import { StyleSheet, Text, View } from "react-native";
import { useTheme } from "@/ui/theme";
import { type ImageLook, LocalImage } from "./LocalImage";
import { PHOTO_NO_SIGNAL_AFTER, photoFile, photoShouldRetry } from "./photoFile";

interface Props extends ImageLook {
  /** The photo's path on the server, as records give it. */
  url: string;
  /** The server's small copy, unless the photo itself has to be read. */
  thumb?: boolean;
}

/** A photo of the server, loaded with the user's sign-in. Without a network it comes by itself later. */
export function AuthImage({ url, thumb = true, style, fit, accessibilityLabel }: Props) {
  const { colors, text } = useTheme();
  const { data: uri, failureCount, failureReason } = useQuery(photoFile(url, thumb));
  if (uri) return <LocalImage uri={uri} style={style} fit={fit} accessibilityLabel={accessibilityLabel} />;

  const noSignal = failureCount >= PHOTO_NO_SIGNAL_AFTER && photoShouldRetry(failureReason);
  const label = noSignal ? `${accessibilityLabel ?? "Фото"}: нет связи, загрузится само` : accessibilityLabel;
  return (
    <View
      role={label ? "img" : undefined}
      aria-label={label}
      style={[styles.box, { backgroundColor: colors.iron }, style]}
    >
      {noSignal && <Text style={[text.caption, styles.text]}>Нет связи</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { alignItems: "center", justifyContent: "center" },
  text: { textAlign: "center" },
});
