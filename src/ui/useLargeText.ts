import { useWindowDimensions } from "react-native";

/** Whether letters are so much larger than usual that what stands side by side needs the whole width. */
export const useLargeText = () => useWindowDimensions().fontScale > 1.3;
