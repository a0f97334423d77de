import { useRef, useState } from "react";
import { type GestureResponderEvent, StyleSheet, Text, View } from "react-native";
import Svg, { Path } from "react-native-svg";
import { type Point, SIGNATURE_BOX, type SignaturePath, strokesToPath } from "@/model/requests/signatures";
import { Tap } from "@/ui/Tap";
import { radius, TAP_SIZE, useTheme } from "@/ui/theme";

/** With fewer points in all it was a slip of the finger. */
const FEWEST_POINTS = 8;

interface Props {
  /** Everything drawn so far, after each stroke; nothing when it was cleared or is too little. */
  onChange(path: SignaturePath | null): void;
  /** Whether a finger is on the pad: what scrolls around it must stand still then. */
  onActive?(active: boolean): void;
}

/** Where a customer signs with his finger. */
export function SignaturePad({ onChange, onActive }: Props) {
  const { colors, text } = useTheme();
  const strokes = useRef<Point[][]>([]);
  const size = useRef({ width: 1, height: 1 });
  const [drawing, setDrawing] = useState("");
  // The button comes once the finger is off the pad. It has its place before: nothing may move under a hand.
  const [isDrawn, setDrawn] = useState(false);

  const begin = ({ nativeEvent: { locationX: x, locationY: y } }: GestureResponderEvent) => {
    onActive?.(true);
    strokes.current.push([{ x, y }]);
    // A line to the same place shows as a dot.
    setDrawing((drawn) => `${drawn}M${x} ${y}L${x} ${y}`);
    // Keeps Android's own scrolling from taking the touch over.
    return true;
  };
  const draw = ({ nativeEvent: { locationX: x, locationY: y } }: GestureResponderEvent) => {
    const { width, height } = size.current;
    if (x < 0 || x > width || y < 0 || y > height) return;
    strokes.current.at(-1)?.push({ x, y });
    setDrawing((drawn) => `${drawn}L${x} ${y}`);
  };
  const stop = () => {
    onActive?.(false);
    setDrawn(true);
  };
  const end = () => {
    stop();
    const isEnough = strokes.current.flat().length >= FEWEST_POINTS;
    onChange(isEnough ? strokesToPath(strokes.current, size.current) : null);
  };
  const clear = () => {
    strokes.current = [];
    setDrawing("");
    setDrawn(false);
    onChange(null);
  };

  return (
    <View>
      <View
        role="img"
        aria-label="Поле для подписи"
        testID="signature-pad"
        onLayout={({ nativeEvent: { layout } }) => {
          size.current = { width: layout.width, height: layout.height };
        }}
        onStartShouldSetResponder={() => true}
        onMoveShouldSetResponder={() => true}
        onResponderTerminationRequest={() => false}
        onResponderGrant={begin}
        onResponderMove={draw}
        onResponderRelease={end}
        onResponderTerminate={stop}
        style={[styles.pad, { backgroundColor: colors.steel, borderColor: colors.plate }]}
      >
        {/* Touches are told where they are in what they hit, which has to be the pad itself. */}
        <View style={styles.drawing}>
          {!drawing && (
            <View style={styles.hint}>
              <Text style={[text.secondary, styles.hintText]}>Распишитесь пальцем здесь</Text>
            </View>
          )}
          <Svg width="100%" height="100%">
            <Path
              d={drawing}
              fill="none"
              stroke={colors.paper}
              strokeWidth={2.5}
              strokeLinecap="round"
              strokeLinejoin="round"
            />
          </Svg>
        </View>
      </View>
      <View style={styles.below}>
        {isDrawn && (
          <Tap onPress={clear} style={styles.clear}>
            <Text style={[text.body, { color: colors.crit }]}>Очистить</Text>
          </Tap>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  pad: {
    width: "100%",
    aspectRatio: SIGNATURE_BOX.width / SIGNATURE_BOX.height,
    borderWidth: 1,
    borderRadius: radius.md,
    overflow: "hidden",
  },
  drawing: { ...StyleSheet.absoluteFill, pointerEvents: "none" },
  hint: { ...StyleSheet.absoluteFill, justifyContent: "center" },
  hintText: { textAlign: "center" },
  below: { minHeight: TAP_SIZE },
  clear: { alignSelf: "flex-end", minHeight: TAP_SIZE, justifyContent: "center" },
});
