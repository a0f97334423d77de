/*
 * Shows the offered photos as a wrapping row of checkbox tiles and turns each press into a
 * complete new list of chosen ids. It keeps no selection of its own: the parent passes `chosen` in
 * and has to store what `onChange` hands back, or the tiles stay as they were.
 */
import { StyleSheet, Text, View } from "react-native";
import { at } from "@/core/at";
import { AuthImage } from "@/media/AuthImage";
import { Group } from "@/ui/Group";
import { noteKeystroke } from "@/ui/keystrokes";
import { Refusal } from "@/ui/Refusal";
import { Tap } from "@/ui/Tap";
import { radius, spacing, useTheme } from "@/ui/theme";

interface Props {
  offered: readonly { id: string }[];
  chosen: readonly string[];
  onChange(chosen: string[]): void;
}

/** Which photos of the repair go to the maker. */
export function DraftPhotos({ offered, chosen, onChange }: Props) {
  const { colors, text } = useTheme();
  return (
    <Group gap="sm">
      <Text style={text.secondary}>{`Фото в рекламацию — ${chosen.length} из ${offered.length}`}</Text>
      <Refusal of="photoIds" />
      <View style={styles.photos}>
        {offered.map(({ id }) => {
          const isChosen = chosen.includes(id);
          return (
            <Tap
              key={id}
              role="checkbox"
              aria-checked={isChosen}
              aria-label="Фото в рекламацию"
              style={[styles.frame, { borderColor: isChosen ? colors.blaze : colors.iron }]}
              onPress={() => {
                noteKeystroke();
                // Builds a new array, since `chosen` is readonly. An added id goes to the end, so
                // the list follows the order of pressing and not of display: with p0 and p2
                // chosen, a press on p1 gives p0, p2, p1, and a press on p0 gives p2 alone.
                onChange(isChosen ? chosen.filter((other) => other !== id) : [...chosen, id]);
              }}
            >
              <AuthImage
                url={`/api/v1${at("photos", id)}`}
                style={[styles.photo, !isChosen && styles.left]}
              />
            </Tap>
          );
        })}
      </View>
    </Group>
  );
}

const styles = StyleSheet.create({
  photos: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  frame: { borderWidth: 2, borderRadius: radius.md, padding: 2 },
  photo: { width: 88, height: 66, borderRadius: radius.sm },
  left: { opacity: 0.4 },
});
