/*
 * Draws the shared outlines as two paths and a bar, scaled from their own 427 × 100 box to the
 * height asked for; only the letters after the first follow the theme.
 */
import { View } from "react-native";
import Svg, { Path, Rect } from "react-native-svg";
import { BRAND_ORANGE, WORDMARK } from "./brandMark";
import { useTheme } from "./theme";

/** The product's name as the brand draws it. */
export function Wordmark({ height }: { height: number }) {
  const { colors } = useTheme();
  const { width, height: full, first, rest, bar } = WORDMARK;
  return (
    <View accessible role="img" aria-label="КАЛВОР">
      <Svg width={(width * height) / full} height={height} viewBox={`0 0 ${width} ${full}`}>
        <Path d={first} fill={BRAND_ORANGE} />
        <Path d={rest} fill={colors.paper} />
        <Rect {...bar} fill={BRAND_ORANGE} />
      </Svg>
    </View>
  );
}
