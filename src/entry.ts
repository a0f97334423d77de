import "@/device/random";
import "expo-router/entry";
