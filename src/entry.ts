import "@/device/random";
import "@/shell/crash/catchErrors";
import "@/core/notifyTask";
import "expo-router/entry";
