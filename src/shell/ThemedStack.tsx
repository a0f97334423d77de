import { Stack } from "expo-router";
import { StatusBar } from "expo-status-bar";
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { FONT } from "@/ui/fonts";
import { useKeyboardHeight } from "@/ui/keyboard";
import { useTheme } from "@/ui/theme";
import { SearchButton } from "./SearchButton";
import { STACK_SCREENS } from "./stackScreens";

export function ThemedStack() {
  const { colors, scheme } = useTheme();
  return (
    <>
      <StatusBar style={scheme === "light" ? "dark" : "light"} />
      <Stack
        // A covered screen keeps its state, but its polls and effects rest.
        activityEnabled={1}
        screenLayout={({ route, children }) =>
          route.name === "(tabs)" ? children : <Frame>{children}</Frame>
        }
        screenOptions={{
          headerStyle: { backgroundColor: colors.steel },
          headerTintColor: colors.paper,
          headerTitleStyle: { fontFamily: FONT.display, fontSize: 20 },
          headerShadowVisible: false,
          headerRight: SearchButton,
          contentStyle: { backgroundColor: colors.void },
        }}
      >
        {STACK_SCREENS.map(({ name, title, as, withoutSearch }) => (
          <Stack.Screen
            key={name}
            name={name}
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

/** Keeps a screen's content above the system's bar and the keyboard. */
function Frame({ children }: { children: ReactNode }) {
  const { colors } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  return (
    <View style={[styles.frame, { backgroundColor: colors.void, paddingBottom: Math.max(bottom, keyboard) }]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
