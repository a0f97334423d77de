// Nothing is memoised by hand, so a component that the React Compiler passed over would draw too often without
// anybody noticing: it fails the build instead.
const reactCompiler = { panicThreshold: "all_errors" };

module.exports = (api) => {
  api.cache(true);
  return { presets: [["babel-preset-expo", { "react-compiler": reactCompiler }]] };
};
