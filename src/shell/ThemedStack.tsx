import { router, Stack, useFocusEffect, useIsFocused } from "expo-router";
import { StatusBar } from "expo-status-bar";
import { type ReactNode, useEffect } from "react";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useSession } from "@/core/session";
import { userIsBusy } from "@/device/rests";
import { requestPath } from "@/model/requests/requestLinks";
import { FONT } from "@/ui/fonts";
import { useKeyboardHeight } from "@/ui/keyboard";
import { ToSignIn } from "@/ui/ToSignIn";
import { ThemeInSight, useTheme } from "@/ui/theme";
import { SearchButton } from "./SearchButton";
import { STACK_SCREENS } from "./stackScreens";
import { useTabsBelow } from "./useTabsBelow";

export function ThemedStack() {
  const { colors, scheme } = useTheme();
  const { timeZoneEpoch } = useSession();
  const { fontScale } = useWindowDimensions();
  return (
    <>
      <StatusBar style={scheme === "light" ? "dark" : "light"} />
      <Stack
        // A covered screen keeps its state, but its polls and effects rest.
        activityEnabled={1}
        screenLayout={({ route, children }) => (
          <InSight>
            {route.name === "(tabs)" ? (
              children
            ) : (
              // A drawn time is kept for as long as its record stays, so in another time zone every screen starts anew.
              <Frame key={timeZoneEpoch} isBare={BARE.includes(route.name)}>
                {FOR_GUESTS.includes(route.name) ? children : <SignedIn route={route}>{children}</SignedIn>}
              </Frame>
            )}
          </InSight>
        )}
        screenOptions={{
          headerStyle: { backgroundColor: colors.steel },
          headerTintColor: colors.paper,
          headerTitleStyle: { fontFamily: FONT.display, fontSize: 20 * Math.min(1, TITLE_GROWS / fontScale) },
          headerShadowVisible: false,
          headerRight: SearchButton,
          contentStyle: { backgroundColor: colors.void },
        }}
      >
        {STACK_SCREENS.map(({ name, title, as, withoutSearch }) => (
          <Stack.Screen
            key={name}
            name={name}
            dangerouslySingular={name === "(tabs)" ? undefined : sameScreen}
            options={{
              title,
              headerShown: as !== "bare",
              ...(withoutSearch && { headerRight: undefined }),
              presentation: as === "modal" ? "modal" : "card",
            }}
          />
        ))}
      </Stack>
    </>
  );
}

/** A title has one line beside the search: it grows up to here, or its end would be cut off. */
const TITLE_GROWS = 1.15;

/** Two taps at almost the same moment open one screen: it is the same when all its parameters are. */
const sameScreen = (name: string, params: object) => `${name} ${JSON.stringify(params)}`;

const BARE = STACK_SCREENS.filter(({ as }) => as === "bare").map(({ name }) => name);
const FOR_GUESTS = STACK_SCREENS.filter(({ forGuests }) => forGuests).map(({ name }) => name);

interface SignedInProps {
  route: { name: string; params?: { id?: string; approval?: string } };
  children: ReactNode;
}

/**
 * A screen for users. Without one it leads to sign-in, and from there back to its request; whoever has a temporary
 * password has to change it first.
 */
function SignedIn({ route: { name, params }, children }: SignedInProps) {
  const { user, ready } = useSession();
  if (!ready) return children;
  if (user) return user.mustChangePassword ? <ToNewPassword /> : children;
  const approval = params?.approval === "REVISION" ? { approval: params.approval } : {};
  const next = name.startsWith("request/[id]/") && params?.id ? requestPath(params.id, approval) : undefined;
  return <ToSignIn next={next} />;
}

/** Back to that screen where it is open: what is typed there stays. */
function ToNewPassword() {
  useFocusEffect(() => router.dismissTo("/change-password"));
  return null;
}

function InSight({ children }: { children: ReactNode }) {
  return <ThemeInSight isInSight={useIsFocused()}>{children}</ThemeInSight>;
}

/** Keeps a screen's content clear of the system's bars and the keyboard. */
function Frame({ isBare, children }: { isBare: boolean; children: ReactNode }) {
  const { colors } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  useTabsBelow(!isBare);
  useEffect(userIsBusy, []);
  const clear = { paddingTop: isBare ? top : 0, paddingBottom: Math.max(bottom, keyboard) };
  return <View style={[styles.frame, { backgroundColor: colors.void }, clear]}>{children}</View>;
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
