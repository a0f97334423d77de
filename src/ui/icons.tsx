/*
 * Draws one of a fixed set of line icons, chosen by name, in the colour and size the caller gives.
 * The shapes hold only geometry; `TabIcon` puts the chosen one into an `Svg` that supplies the
 * stroke and the grid.
 */
import Svg, { Circle, Path, Rect } from "react-native-svg";

/**
 * Coordinates count on the 24 by 24 grid of the `viewBox`. A shape with a stroke of its own would
 * no longer follow `color`.
 */
const SHAPES = {
  requests: (
    <>
      <Rect x={5} y={4} width={14} height={17} rx={2} />
      <Path d="M9 4.5V3h6v1.5M8.5 10h7M8.5 13.5h7M8.5 17h4" />
    </>
  ),
  clients: (
    <>
      <Circle cx={9} cy={8.5} r={3.2} />
      <Path d="M3.5 19.5c.6-3.2 2.8-5 5.5-5s4.9 1.8 5.5 5M15.5 5.6a3 3 0 0 1 0 5.8M17.5 14.8c1.7.6 2.7 2.2 3 4.7" />
    </>
  ),
  stock: (
    <>
      <Path d="M12 3.5 20 7.5v9L12 20.5 4 16.5v-9L12 3.5Z" />
      <Path d="M4 7.5 12 11.5l8-4M12 11.5v9" />
    </>
  ),
  archive: (
    <>
      <Rect x={3.5} y={4.5} width={17} height={4.5} rx={1} />
      <Path d="M5 9v9.5a1.5 1.5 0 0 0 1.5 1.5h11a1.5 1.5 0 0 0 1.5-1.5V9M10 13h4" />
    </>
  ),
  profile: (
    <>
      <Circle cx={12} cy={8.5} r={3.8} />
      <Path d="M4.5 20.5c.9-3.9 3.8-6 7.5-6s6.6 2.1 7.5 6" />
    </>
  ),
};

interface Props {
  name: keyof typeof SHAPES;
  color: string;
  size?: number;
}

export function TabIcon({ name, color, size = 22 }: Props) {
  return (
    <Svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={1.8}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {SHAPES[name]}
    </Svg>
  );
}
