import { QueryClientProvider } from "@tanstack/react-query";
import type { ErrorBoundaryProps } from "expo-router";
import * as SplashScreen from "expo-splash-screen";
import { useEffect, useState } from "react";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { currentRun, endRun } from "@/core/run";
import { SessionProvider } from "@/core/session";
import { useKalvorFonts } from "@/device/fonts";
import { ActionProvider } from "@/requests/actionProvider";
import { LostPhoto } from "@/requests/photos/LostPhoto";
import { UploadProvider } from "@/requests/uploadProvider";
import { ThemeProvider } from "@/ui/theme";
import { AccountReset } from "./AccountReset";
import { CrashScreen } from "./crash/CrashScreen";
import { KnownAccount } from "./KnownAccount";
import { OfflineCache } from "./OfflineCache";
import { Runners } from "./Runners";
import { Shield } from "./Shield";
import { ThemedStack } from "./ThemedStack";
import { UpdateCheck } from "./update/UpdateCheck";

SplashScreen.preventAutoHideAsync().catch(() => {});
currentRun();
// biome-ignore lint/style/noRestrictedImports: nearly every start leads to the tabs
import("@/routes/(tabs)/_layout").catch(() => {});
// biome-ignore lint/style/noRestrictedImports: and to the home
import("@/routes/(tabs)/index").catch(() => {});

/** The root of every screen: the long-lived services, outermost first, then the runners, then the stack. */
export function RootLayout() {
  const { ready } = useKalvorFonts();
  const [{ queries, session }] = useState(currentRun);
  const [isRecalled, setRecalled] = useState(false);
  const isReady = ready && isRecalled;

  useEffect(() => {
    // Ended here and not inside the tree, which is never mounted when its first draw fails.
    const end = session.start();
    session.recalled.then(() => setRecalled(true));
    return () => {
      end();
      endRun();
    };
  }, [session]);

  useEffect(() => {
    if (isReady) SplashScreen.hideAsync().catch(() => {});
  }, [isReady]);

  // Drawn before that, the whole tree would be drawn twice.
  if (!isReady) return null;
  return (
    <SafeAreaProvider>
      <ThemeProvider>
        <QueryClientProvider client={queries}>
          <SessionProvider service={session}>
            <UploadProvider>
              <ActionProvider>
                <OfflineCache />
                <LostPhoto />
                <AccountReset />
                <Runners />
                <UpdateCheck>
                  <KnownAccount>
                    <ThemedStack />
                    <Shield />
                  </KnownAccount>
                </UpdateCheck>
              </ActionProvider>
            </UploadProvider>
          </SessionProvider>
        </QueryClientProvider>
      </ThemeProvider>
    </SafeAreaProvider>
  );
}

export function ErrorBoundary({ error, retry }: ErrorBoundaryProps) {
  return <CrashScreen error={error} retry={retry} />;
}
