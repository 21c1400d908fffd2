/** Every text of a table by its key, for tests. */
export const textsOf = (node: object, path = ''): Map<string, string> =>
  new Map(
    Object.entries(node).flatMap(([name, value]): [string, string][] =>
      typeof value === 'string' ? [[path + name, value]] : [...textsOf(value, `${path}${name}.`)],
    ),
  );
