/*
 * Lays out the bottom tabs for a signed-in user. It first waits for the session, then sends guests
 * to sign-in and users with a temporary password to the change of it. After that the TABS table is
 * turned into screens, where role, company mode and the user's vehicle stock decide which tabs are
 * visible. Bar height and label size follow the font scale, and the scenes make room for the
 * keyboard.
 */
import { useQueryClient } from "@tanstack/react-query";
import { Redirect } from "expo-router";
import { Tabs } from "expo-router/js-tabs";
import { type ComponentProps, Fragment } from "react";
import { useWindowDimensions } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useSession } from "@/core/session";
import { can } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import { useVehicleStock } from "@/stock/useVehicleStock";
import { FONT } from "@/ui/fonts";
import { TabIcon } from "@/ui/icons";
import { useKeyboardHeight } from "@/ui/keyboard";
import { Spinner } from "@/ui/Spinner";
import { ToSignIn } from "@/ui/ToSignIn";
import { useTheme } from "@/ui/theme";
import { SearchButton } from "./SearchButton";
import { readOldNews } from "./tabNews";

interface Tab {
  name: string;
  title: string;
  icon: ComponentProps<typeof TabIcon>["name"];
  testID: string;
  /** The tab's screen draws its own header. */
  bare?: boolean;
  /** The header's title where it is another one. */
  header?(user: SessionUser): string;
  /** Who sees the tab; everybody when left out. */
  when?(user: SessionUser, hasVan: boolean): boolean;
}

/**
 * Decides two things about the stock tab, its title and whether it is seen, so both follow the
 * same right.
 */
const keepsStock = ({ role, companyMode }: SessionUser) => can(role, "stock:read", companyMode);

/**
 * The order here is the order in the bar. Each name has to match a route file of the tabs.
 */
const TABS: Tab[] = [
  { name: "index", title: "Главная", icon: "requests", testID: "tab-home", bare: true },
  {
    name: "clients",
    title: "Клиенты",
    icon: "clients",
    testID: "tab-clients",
    when: ({ role, companyMode }) => can(role, "client:read", companyMode),
  },
  {
    name: "stock",
    title: "Склад",
    icon: "stock",
    testID: "tab-stock",
    header: (user) => (keepsStock(user) ? "Склад" : "Мой склад"),
    // Whoever lacks the right but has a warehouse in his vehicle stock still gets the tab, under
    // the header "Мой склад".
    when: (user, hasVan) => keepsStock(user) || hasVan,
  },
  {
    name: "archive",
    title: "Архив",
    icon: "archive",
    testID: "tab-archive",
    when: ({ role }) => role !== "OPERATOR",
  },
  { name: "profile", title: "Профиль", icon: "profile", testID: "tab-profile" },
];

/**
 * Height of the bar at font scale 1, without the system's bottom inset.
 */
const BAR_HEIGHT = 62;
const LABEL_SIZE = 9.5;
/** Beyond this the labels of neighbouring tabs would meet. */
const LARGEST_LABEL = 1.6;

/**
 * The hooks stand above the early returns and so run even before a user is known; React needs the
 * same calls on each draw.
 */
export function TabsLayout() {
  const { user, ready, timeZoneEpoch } = useSession();
  const queries = useQueryClient();
  const { colors } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const labelScale = Math.min(useWindowDimensions().fontScale, LARGEST_LABEL);
  const keyboard = useKeyboardHeight();
  // False while the stock is loading, when it failed without data and when the list is empty.
  // Until it arrives, the stock tab is there only for those with the right to read stock.
  const hasVan = !!useVehicleStock().stock.data?.warehouses.length;
  // Until it is known whether somebody is signed in.
  if (!ready) return <Spinner />;
  // Has to come after the check of ready: before that, a missing user does not yet mean a guest.
  if (!user) return <ToSignIn />;
  if (user.mustChangePassword) return <Redirect href="/change-password" />;

  // The bar grows by the extra height of one label line. At a font scale of 2 the label scale
  // stops at 1.6, which adds 0.6 × 9.5 × 1.3, about 7.4, to the 62 and the inset.
  const barHeight = BAR_HEIGHT + bottom + (labelScale - 1) * LABEL_SIZE * 1.3;
  // The bar already takes up part of the keyboard's height, so only the rest is padded: a keyboard
  // of 300 over a bar of 96 gives 204. With the keyboard closed the difference is negative and
  // becomes 0.
  const sceneStyle = { backgroundColor: colors.void, paddingBottom: Math.max(0, keyboard - barHeight) };
  return (
    <Tabs
      screenListeners={{ focus: () => readOldNews(queries) }}
      // As on the stack: another time zone starts every screen anew.
      screenLayout={({ children }) => <Fragment key={timeZoneEpoch}>{children}</Fragment>}
      screenOptions={{
        tabBarStyle: {
          height: barHeight,
          paddingTop: 6,
          paddingBottom: 8 + bottom,
          backgroundColor: colors.steel,
          borderTopColor: colors.iron,
        },
        // As high as the icon, or the label below it is cut off.
        tabBarIconStyle: { height: 22 },
        tabBarActiveTintColor: colors.blazeText,
        tabBarInactiveTintColor: colors.smoke,
        tabBarAllowFontScaling: false,
        tabBarLabelStyle: {
          fontFamily: FONT.monoMedium,
          fontSize: LABEL_SIZE * labelScale,
          letterSpacing: 0.8,
          textTransform: "uppercase",
        },
        headerStyle: { backgroundColor: colors.steel },
        headerTintColor: colors.paper,
        headerShadowVisible: false,
        headerRight: SearchButton,
        headerTitleStyle: {
          fontFamily: FONT.display,
          fontSize: 21,
          letterSpacing: 0.3,
          textTransform: "uppercase",
        },
      }}
    >
      {TABS.map(({ name, title, icon, testID, bare, header, when }) => (
        <Tabs.Screen
          key={name}
          name={name}
          options={{
            title,
            headerTitle: header?.(user),
            headerShown: !bare,
            sceneStyle: bare ? { ...sceneStyle, paddingTop: top } : sceneStyle,
            href: when && !when(user, hasVan) ? null : undefined,
            tabBarButtonTestID: testID,
            // The navigator's colour may be a platform colour object by its type, while the icon
            // is given a text.
            tabBarIcon: ({ color }) => <TabIcon name={icon} color={String(color)} />,
          }}
        />
      ))}
    </Tabs>
  );
}
