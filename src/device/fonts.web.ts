import { FiraSans_400Regular } from "@expo-google-fonts/fira-sans/400Regular";
import { FiraSans_500Medium } from "@expo-google-fonts/fira-sans/500Medium";
import { FiraSans_600SemiBold } from "@expo-google-fonts/fira-sans/600SemiBold";
import { FiraSansCondensed_700Bold } from "@expo-google-fonts/fira-sans-condensed/700Bold";
import { FiraSansCondensed_800ExtraBold } from "@expo-google-fonts/fira-sans-condensed/800ExtraBold";
import { JetBrainsMono_400Regular } from "@expo-google-fonts/jetbrains-mono/400Regular";
import { JetBrainsMono_500Medium } from "@expo-google-fonts/jetbrains-mono/500Medium";
import { useFonts } from "expo-font";

/** The browser build fetches the files that the phone's build embeds; until they are there it draws with its own. */
export function useKalvorFonts() {
  useFonts({
    FiraSansCondensed_700Bold,
    FiraSansCondensed_800ExtraBold,
    FiraSans_400Regular,
    FiraSans_500Medium,
    FiraSans_600SemiBold,
    JetBrainsMono_400Regular,
    JetBrainsMono_500Medium,
  });
  return { ready: true };
}
