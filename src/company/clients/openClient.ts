/*
 * Opens a client's page on top of the current screen, so going back returns there.
 */
import { router } from "expo-router";

export const openClient = (id: string) => router.push({ pathname: "/client/[id]", params: { id } });
