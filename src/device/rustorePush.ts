import { requireOptionalNativeModule } from "expo";
import type { RustorePush } from "./rustorePushType";

/** The phone's side of the RuStore push service; a build may be without it. */
export const rustorePush = (): RustorePush | null =>
  requireOptionalNativeModule<RustorePush>("KalvorRustorePush");
