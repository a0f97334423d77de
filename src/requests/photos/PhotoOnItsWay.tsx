import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { useTheme } from "@/ui/theme";

/** Stands for a photo while the phone makes it smaller and puts it by, which takes a moment on a cheap one. */
export function PhotoOnItsWay({ style }: { style: StyleProp<ViewStyle> }) {
  const { colors } = useTheme();
  return (
    <View style={[styles.box, { backgroundColor: colors.iron }, style]}>
      <ActivityIndicator color={colors.paper} />
    </View>
  );
}

const styles = StyleSheet.create({ box: { alignItems: "center", justifyContent: "center" } });
