import type { Href } from "expo-router";
import { hasScreen } from "@/shell/notifications/openTarget";

/** The way to a screen of another subsystem; none while this version lacks that screen. */
export const screenLink = (path: string): Href | undefined => (hasScreen(path) ? (path as Href) : undefined);
