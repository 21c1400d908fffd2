/** A Babel plugin. Metro serves `import()` by itself; Jest has only `require`. */
module.exports = ({ template }) => ({
  visitor: {
    Import({ parentPath: call }) {
      call.replaceWith(template.expression.ast`(async () => require(${call.node.arguments[0]}))().then(
        (loaded) => (loaded.__esModule ? loaded : { ...loaded, default: loaded }))`);
    },
  },
});
