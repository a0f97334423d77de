import "@/device/random";
import "@/shell/crash/catchErrors";
import "expo-router/entry";
