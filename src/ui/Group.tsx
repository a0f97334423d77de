import { Children } from "react";
import { StyleSheet, View, type ViewProps } from "react-native";
import { usePressedPlace } from "./inSight";
import { spacing } from "./theme";

interface Props extends Omit<ViewProps, "style"> {
  /**
   * `sm` for options to choose from. `lg` holds parts as a section does, as far apart: what a press in it opens comes
   * into sight.
   */
  gap?: "xs" | "sm" | "lg";
}

/** What belongs together and stands closer than the other parts of its section: a name and its lines, options. */
export function Group({ gap = "xs", children, ...view }: Props) {
  // An empty view would still take up a place in its holder.
  if (Children.toArray(children).length === 0) return null;
  const Holder = gap === "lg" ? Place : View;
  return (
    <Holder {...view} style={styles[gap]}>
      {children}
    </Holder>
  );
}

const Place = (props: ViewProps) => <View {...props} {...usePressedPlace()} />;

const styles = StyleSheet.create({
  xs: { gap: spacing.xs },
  sm: { gap: spacing.sm },
  lg: { gap: spacing.lg },
});
