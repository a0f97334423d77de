/** The font faces by role. The names are those of the font files, by which Android finds an embedded face. */
export const FONT = {
  display: "FiraSansCondensed_700Bold",
  displayHeavy: "FiraSansCondensed_800ExtraBold",
  body: "FiraSans_400Regular",
  bodyMedium: "FiraSans_500Medium",
  bodySemi: "FiraSans_600SemiBold",
  mono: "JetBrainsMono_400Regular",
  monoMedium: "JetBrainsMono_500Medium",
} as const;
