const READY = { ready: true };

/** The build embeds the font files, so there is nothing to load. */
export const useKalvorFonts = () => READY;
