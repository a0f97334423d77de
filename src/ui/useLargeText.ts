import { useTheme } from "./theme";

/**
 * Whether letters are so much larger than usual that what stands side by side needs the whole width. Rows of a list may
 * ask too: it subscribes to nothing but the theme.
 */
export const useLargeText = () => useTheme().isLarge;
