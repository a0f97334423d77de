const { getDefaultConfig } = require("expo/metro-config");

const config = getDefaultConfig(__dirname);

// The build settings are written into the bundle, so a cache filled with others must not answer.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith("KALVOR_"));
config.cacheVersion = JSON.stringify(settings.sort());

module.exports = config;
