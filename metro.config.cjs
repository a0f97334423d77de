const { getDefaultConfig } = require("expo/metro-config");

const config = getDefaultConfig(__dirname);

// The build settings are written into the bundle, so a cache filled with others must not answer.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith("KALVOR_"));
config.cacheVersion = JSON.stringify(settings.sort());

// Zod brings its messages in sixty languages along: 270 KB for an app that speaks one.
config.resolver.resolveRequest = (context, name, platform) =>
  name === "../locales/index.js" && context.originModulePath.includes("/node_modules/zod/")
    ? { type: "empty" }
    : context.resolveRequest(context, name, platform);

// A module runs when something first needs it, not when a screen that might need it is loaded.
config.transformer.getTransformOptions = async () => ({
  transform: { experimentalImportSupport: true, inlineRequires: true },
});

module.exports = config;
