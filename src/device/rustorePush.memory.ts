import type { RustorePush } from "./rustorePushType";

/** The push module of a test's phone. */
export const fitted = { module: null as RustorePush | null };

export const rustorePush = () => fitted.module;
