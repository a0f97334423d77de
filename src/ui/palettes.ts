export type Scheme = "dark" | "light";

// The names are roles, not hues: in the light scheme `paper`, the strongest text, is near-black.
const dark = {
  /** Background of screens. */
  void: "#07090E",
  /** Headers, cards, inputs. */
  steel: "#111720",
  /** Borders, the pressed state of outlined controls, image placeholders. */
  iron: "#1A2333",
  /** The selected segment, borders of outlined buttons, the disabled main button. */
  plate: "#243044",
  /** Captions and labels. */
  smoke: "#7D8A9E",
  placeholder: "#748197",
  /** Secondary and monospaced text. */
  ash: "#96A6BC",
  /** Body text and typed text. */
  chalk: "#C8D4E4",
  /** Titles and headings. */
  paper: "#EEF2F8",
  /** The accent: main buttons and selected borders. */
  blaze: "#F07A20",
  /** The pressed main button. */
  blazeLight: "#FF9A44",
  /** The accent as a text colour. */
  blazeText: "#F07A20",
  circuit: "#3497E4",
  safe: "#1EB87A",
  warn: "#E8C020",
  crit: "#E55D4F",
  /** Text and spinners on the accent, the same in both schemes. */
  ink: "#07090E",
};

export type Palette = Readonly<typeof dark>;

const light: Palette = {
  void: "#F4F3F0",
  steel: "#FFFFFF",
  iron: "#E4E2DD",
  plate: "#CECBC4",
  smoke: "#59677B",
  placeholder: "#737069",
  ash: "#3E4C61",
  chalk: "#222C3C",
  paper: "#07090E",
  blaze: "#D6620C",
  blazeLight: "#BE5406",
  blazeText: "#984406",
  circuit: "#1264AD",
  safe: "#0E7048",
  warn: "#785A00",
  crit: "#C02F1D",
  ink: "#07090E",
};

export const palettes: Readonly<Record<Scheme, Palette>> = { dark, light };
