import { Image } from "expo-image";
import { useEffect, useState } from "react";
import type { ImageStyle, StyleProp } from "react-native";
import { viewableFile } from "@/device/files";

export interface ImageLook {
  style?: StyleProp<ImageStyle>;
  /** Whether the picture fills its frame or shows whole within it. */
  fit?: "cover" | "contain";
  accessibilityLabel?: string;
}

/** An image in a file on the phone. */
export function LocalImage({ uri, style, fit = "cover", accessibilityLabel }: ImageLook & { uri: string }) {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    let isCurrent = true;
    viewableFile(uri).then(
      (found) => isCurrent && setAddress(found),
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [uri]);
  return (
    <Image
      source={address}
      style={style}
      contentFit={fit}
      accessible={accessibilityLabel !== undefined}
      // Without a text the picture belongs to a button that has one.
      accessibilityLabel={accessibilityLabel ?? ""}
    />
  );
}
