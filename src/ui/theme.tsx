import { createContext, type ReactNode, useContext, useEffect, useState } from "react";
import { StyleSheet, type TextStyle, useColorScheme, useWindowDimensions } from "react-native";
import { readSecret, writeSecret } from "@/device/secrets";
import { type Priority, type RequestStatus, STATUS_META } from "@/model/requests/requestCodes";
import { type CodeOf, codes } from "@/model/text/codes";
import { FONT } from "./fonts";
import { type Palette, palettes, type Scheme } from "./palettes";

export const spacing = { xs: 4, sm: 8, md: 12, lg: 16, xl: 24, xxl: 32 } as const;
export const radius = { sm: 3, md: 4, lg: 8 } as const;
/** The least size of what a finger taps. */
export const TAP_SIZE = 48;

/**
 * Styles that take colours from the palette, made once for each palette. What an element is given anew at each draw
 * has to be worked out anew too, so lists and other much repeated elements take all their styles from here.
 */
export function themed<S extends Record<string, TextStyle>, Of = Palette>(make: (colors: Of) => S) {
  const made = new Map<Of, S>();
  return (colors: Of): S => {
    const styles = made.get(colors) ?? StyleSheet.create(make(colors));
    made.set(colors, styles);
    return styles;
  };
}

export const makeText = themed((colors) => ({
  title: {
    fontFamily: FONT.display,
    fontSize: 26,
    lineHeight: 28,
    letterSpacing: 0.3,
    textTransform: "uppercase",
    color: colors.paper,
  },
  heading: {
    fontFamily: FONT.display,
    fontSize: 19,
    lineHeight: 22,
    letterSpacing: 0.2,
    textTransform: "uppercase",
    color: colors.paper,
  },
  body: { fontFamily: FONT.body, fontSize: 16, lineHeight: 23, color: colors.chalk },
  secondary: { fontFamily: FONT.body, fontSize: 15, lineHeight: 21, color: colors.ash },
  caption: { fontFamily: FONT.body, fontSize: 13, color: colors.smoke },
  mono: { fontFamily: FONT.mono, fontSize: 12.5, fontVariant: ["tabular-nums"], color: colors.ash },
  /** Stands out within a line. */
  mark: { fontFamily: FONT.bodySemi, fontSize: 17, color: colors.paper },
  label: {
    fontFamily: FONT.monoMedium,
    fontSize: 10.5,
    letterSpacing: 1.2,
    textTransform: "uppercase",
    color: colors.smoke,
  },
  /** Without a colour: it depends on what the button stands on. */
  button: { fontFamily: FONT.display, fontSize: 18, letterSpacing: 0.8, textTransform: "uppercase" },
}));

type Tones = { readonly [C in keyof Palette]: { color: string } };

/** Text colours by their names in the palette. */
const makeTones = themed(
  (colors) => Object.fromEntries(Object.entries(colors).map(([name, color]) => [name, { color }])) as Tones,
);

export const makePriorityColor = (colors: Palette): Record<Priority, string> => ({
  LOW: colors.smoke,
  NORMAL: colors.ash,
  HIGH: colors.warn,
  CRITICAL: colors.crit,
});

const makeInput = themed((colors) => ({
  input: {
    minHeight: TAP_SIZE,
    borderWidth: 1,
    borderColor: colors.iron,
    borderRadius: radius.md,
    backgroundColor: colors.steel,
    paddingHorizontal: spacing.md,
    fontFamily: FONT.body,
    fontSize: 17,
    color: colors.chalk,
  },
}));
export const inputStyle = (colors: Palette) => makeInput(colors).input;

export const statusColor = (status: RequestStatus) => STATUS_META[status].hex;
export const statusLabel = (status: RequestStatus) => STATUS_META[status].label;

const preferences = codes({ system: "Авто", light: "Светлая", dark: "Тёмная" });
export const THEME_OPTIONS = preferences.choices;
type ThemePreference = CodeOf<typeof preferences.codes>;

interface Theme {
  preference: ThemePreference;
  scheme: Scheme;
  colors: Palette;
  text: ReturnType<typeof makeText>;
  /** For the colour of a text: `style={[text.secondary, tone.warn]}`. */
  tone: Tones;
  priorityColor: Record<Priority, string>;
  /** Letters are so much larger than usual that what stands side by side needs the whole width. */
  isLarge: boolean;
  setPreference(preference: ThemePreference): void;
}

const ThemeContext = createContext<Theme | null>(null);
const STORED_AS = "kalvor-theme";

/** Capitals are large as they are: they grow up to here, so that "гидрораспределитель" still fits into a line. */
const CAPITALS_GROW = { title: 1.2, heading: 1.45, button: 1.5 };

function textFor(colors: Palette, fontScale: number): Theme["text"] {
  const text = makeText(colors);
  if (fontScale <= CAPITALS_GROW.title) return text;
  const { title, heading, button } = text;
  const share = (growth: number) => Math.min(1, growth / fontScale);
  const held = <S extends { fontSize: number; lineHeight: number }>(style: S, by: number): S => ({
    ...style,
    fontSize: style.fontSize * by,
    lineHeight: style.lineHeight * by,
  });
  return {
    ...text,
    title: held(title, share(CAPITALS_GROW.title)),
    heading: held(heading, share(CAPITALS_GROW.heading)),
    button: { ...button, fontSize: button.fontSize * share(CAPITALS_GROW.button) },
  };
}

const looksIn = (scheme: Scheme, fontScale = 1) => {
  const colors = palettes[scheme];
  return {
    scheme,
    colors,
    text: textFor(colors, fontScale),
    tone: makeTones(colors),
    priorityColor: makePriorityColor(colors),
    isLarge: fontScale > 1.3,
  };
};

export function ThemeProvider({ children }: { children: ReactNode }) {
  const [chosen, setChosen] = useState<ThemePreference | null>(null);
  const { fontScale } = useWindowDimensions();
  const phoneScheme = useColorScheme() === "light" ? "light" : "dark";

  useEffect(() => {
    readSecret(STORED_AS)
      .then((stored) => {
        // A choice made while the store was being read stands.
        if (stored === "light" || stored === "dark") setChosen((current) => current ?? stored);
      })
      .catch(() => {});
  }, []);

  const setPreference = (preference: ThemePreference) => {
    setChosen(preference);
    writeSecret(STORED_AS, preference === "system" ? null : preference).catch(() => {});
  };

  const preference = chosen ?? "system";
  const scheme = preference === "system" ? phoneScheme : preference;
  return (
    <ThemeContext value={{ ...looksIn(scheme, fontScale), preference, setPreference }}>
      {children}
    </ThemeContext>
  );
}

/** A covered screen takes a new look once it is in sight again: React loses the change on its way to hidden parts. */
export function ThemeInSight({ isInSight, children }: { isInSight: boolean; children: ReactNode }) {
  const theme = useTheme();
  const [seen, see] = useState(theme);
  useEffect(() => {
    if (isInSight) see(theme);
  }, [isInSight, theme]);
  return <ThemeContext value={seen}>{children}</ThemeContext>;
}

const alwaysDark: Theme = { ...looksIn("dark"), preference: "dark", setPreference() {} };

/** For what stands in place of the whole app, where no choice of the user's is known. */
export function DarkTheme({ children }: { children: ReactNode }) {
  return <ThemeContext value={alwaysDark}>{children}</ThemeContext>;
}

export function useTheme(): Theme {
  const theme = useContext(ThemeContext);
  if (!theme) throw new Error("useTheme вызван вне ThemeProvider");
  return theme;
}
