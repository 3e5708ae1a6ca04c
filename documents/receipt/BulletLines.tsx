import { scriptLang } from '../../kit/texts/scriptLang.ts'

/** Short notes, one under the other. */
export const BulletLines = ({ lines }: { lines: readonly string[] }) =>
  lines.map((line, place) => (
    <p key={place} lang={scriptLang(line)}>
      • {line}
    </p>
  ))
