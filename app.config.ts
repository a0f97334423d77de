import type { ExpoConfig } from "expo/config";

const FONTS = [
  "fira-sans-condensed/700Bold/FiraSansCondensed_700Bold.ttf",
  "fira-sans-condensed/800ExtraBold/FiraSansCondensed_800ExtraBold.ttf",
  "fira-sans/400Regular/FiraSans_400Regular.ttf",
  "fira-sans/500Medium/FiraSans_500Medium.ttf",
  "fira-sans/600SemiBold/FiraSans_600SemiBold.ttf",
  "jetbrains-mono/400Regular/JetBrainsMono_400Regular.ttf",
  "jetbrains-mono/500Medium/JetBrainsMono_500Medium.ttf",
].map((file) => `./node_modules/@expo-google-fonts/${file}`);

const BACKGROUND = "#07090E";

const config: ExpoConfig = {
  name: "КАЛВОР",
  slug: "kalvor",
  scheme: "kalvor",
  version: "1.0.0",
  platforms: ["android", "web"],
  orientation: "portrait",
  userInterfaceStyle: "automatic",
  backgroundColor: BACKGROUND,
  icon: "./assets/icon.png",
  android: {
    package: "ru.kalvor.app",
    // Customers' data stays on the phone, and steps that waited on an old one must not go out again from the next.
    allowBackup: false,
    // Android opens the package of a new version only for an app that declares it.
    permissions: ["android.permission.REQUEST_INSTALL_PACKAGES"],
    // Libraries ask for it; the app shows nothing over other apps.
    blockedPermissions: ["android.permission.SYSTEM_ALERT_WINDOW"],
    adaptiveIcon: { foregroundImage: "./assets/icon-foreground.png", backgroundColor: BACKGROUND },
  },
  web: { bundler: "metro", output: "single", favicon: "./assets/icon.png" },
  plugins: [
    ["expo-router", { root: "./src/routes" }],
    ["expo-font", { fonts: FONTS }],
    [
      "expo-splash-screen",
      { image: "./assets/icon-foreground.png", imageWidth: 160, backgroundColor: BACKGROUND },
    ],
    "expo-secure-store",
    ["expo-notifications", { icon: "./assets/notification-icon.png", color: "#F07A20" }],
    [
      "expo-image-picker",
      { cameraPermission: "КАЛВОР снимает машины и работы по заявкам", microphonePermission: false },
    ],
  ],
  experiments: { reactCompiler: true, typedRoutes: true },
  // The build settings. Without a value the app uses its development default.
  extra: {
    apiUrl: process.env.KALVOR_API_URL,
    webUrl: process.env.KALVOR_WEB_URL,
    certSha256: process.env.KALVOR_CERT_SHA256,
    rustoreStore: process.env.KALVOR_RUSTORE_STORE === "true",
    rustoreUrl: process.env.KALVOR_RUSTORE_URL,
  },
};

export default config;
