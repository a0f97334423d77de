/*
 * Draws a signature path as a vector image in a bordered frame. The view box is the shared
 * signature box, so a path in those units scales to the frame and keeps its proportions.
 */
import { StyleSheet, View } from "react-native";
import Svg, { Path } from "react-native-svg";
import { SIGNATURE_BOX } from "@/model/requests/signatures";
import { radius, useTheme } from "@/ui/theme";

const INK = "#10204A";
const PAPER = "#FFFFFF";

/** A signature as it was drawn on a phone: dark on white in both themes. */
export function SignatureDrawing({ path }: { path: string }) {
  const { colors } = useTheme();
  return (
    <View role="img" aria-label="Подпись" style={[styles.frame, { borderColor: colors.iron }]}>
      <Svg width="100%" height="100%" viewBox={`0 0 ${SIGNATURE_BOX.width} ${SIGNATURE_BOX.height}`}>
        <Path
          d={path}
          fill="none"
          stroke={INK}
          strokeWidth={4}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Svg>
    </View>
  );
}

/**
 * The height is fixed and the width is not, so a wide frame leaves room beside the drawing.
 */
const styles = StyleSheet.create({
  frame: { height: 100, borderWidth: 1, borderRadius: radius.md, backgroundColor: PAPER },
});
