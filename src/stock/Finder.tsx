/*
 * Draws a search field with its results and a closing line below, and holds no search state of its
 * own. The caller owns the typed text, does the searching and passes in rows that each carry their
 * own action. Waiting, failure and empty result are separate props, so the caller decides which of
 * them show together.
 */
import { StyleSheet, Text, TextInput, type TextInputProps, View } from "react-native";
import { ErrorText } from "@/ui/ErrorText";
import { useSearchPlace } from "@/ui/inSight";
import { Lines } from "@/ui/Lines";
import { Spinner } from "@/ui/Spinner";
import { Tap } from "@/ui/Tap";
import { inputStyle, spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";

interface Found {
  /**
   * The React key of the row, so it must be unique within one list.
   */
  id: string;
  title: string;
  /** Under the title. */
  note?: string | null;
  /** At the row's end; below the rest with large letters. */
  aside: string;
  pick(): void;
}

/**
 * Any other TextInput prop goes straight to the field. These are spread last, so a caller's style
 * or onFocus replaces the one set here.
 */
interface Props extends TextInputProps {
  found: readonly Found[];
  busy: boolean;
  /**
   * False is allowed so that a caller can write a condition && text.
   */
  failed?: string | false;
  /** Why the list is empty. */
  nothing?: string | false;
  closeTitle: string;
  close(): void;
}

/** A search inside a form: a text, what it finds, and the way to close it. */
export function Finder({ found, busy, failed, nothing, closeTitle, close, ...input }: Props) {
  const { colors, text } = useTheme();
  // With large letters the row's direction and the title's flex are both left out, so the aside
  // falls below the title instead of squeezing it.
  const isLarge = useLargeText();
  const { place, onFocus } = useSearchPlace();
  return (
    <View ref={place} style={styles.finder}>
      <TextInput
        autoCorrect={false}
        onFocus={onFocus}
        placeholderTextColor={colors.placeholder}
        style={inputStyle(colors)}
        {...input}
      />
      {busy && <Spinner />}
      {failed && <ErrorText text={failed} />}
      {nothing && <Text style={text.secondary}>{nothing}</Text>}
      {found.map(({ id, title, note, aside, pick }) => (
        <Tap
          key={id}
          onPress={pick}
          style={[styles.found, !isLarge && styles.row, { borderBottomColor: colors.iron }]}
        >
          <View style={!isLarge && styles.title}>
            <Text style={text.body}>{title}</Text>
            {!!note && <Text style={text.caption}>{note}</Text>}
          </View>
          <Text style={text.mono}>{aside}</Text>
        </Tap>
      ))}
      <Lines of={[{ text: closeTitle, press: close }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  finder: { gap: spacing.sm },
  found: {
    minHeight: TAP_SIZE,
    paddingVertical: spacing.xs,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  row: { flexDirection: "row", alignItems: "center", gap: spacing.md },
  title: { flex: 1 },
});
