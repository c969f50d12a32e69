/**
 * Lists the pictures offered for social networks by theme and then by network, as bare file names
 * without a folder. Names that follow a pattern, numbered series and pairs with a Welsh version,
 * are built by two small helpers, and the others are written out in place.
 */
interface Theme {
  id: string
  heading: string
  /** The names of the files, by the network whose format they suit. */
  networks: Record<string, string[]>
}

/**
 * Counts from 1, not 0: numbered('Christmas FB', 2) gives 'Christmas FB 1.png' and 'Christmas FB
 * 2.png'. The count has to match the numbered files that exist.
 */
const numbered = (name: string, count: number) =>
  Array.from({ length: count }, (_, n) => `${name} ${n + 1}.png`)
/**
 * The plain name comes first, then its Welsh twin, both with the extension png.
 */
const withWelsh = (name: string) => [`${name}.png`, `${name} - Cymraeg.png`]

export const SOCIAL_IMAGES: Theme[] = [
  {
    id: 'general',
    heading: 'General',
    networks: {
      Facebook: ['Trovana FB.jpg', ...numbered('Trovana FB', 4)],
      Twitter: numbered('Trovana Twitter', 2),
    },
  },
  { id: 'decluttering', heading: 'Decluttering', networks: { Twitter: numbered('Declutter Twitter', 2) } },
  {
    id: 'blackfriday',
    heading: 'Black Friday',
    networks: {
      Facebook: withWelsh('Black Friday FB'),
      Instagram: withWelsh('Black Friday IG'),
      Twitter: withWelsh('Black Friday Twitter'),
    },
  },
  { id: 'moving', heading: 'Moving house', networks: { Facebook: ['Moving house FB.png'] } },
  { id: 'regifting', heading: 'Regifting', networks: { Facebook: ['Regifting FB.png'] } },
  { id: 'flytipping', heading: 'Fly-tipping', networks: { Twitter: numbered('Fly-tipping Twitter', 9) } },
  {
    id: 'christmas',
    heading: 'Christmas',
    networks: { Facebook: numbered('Christmas FB', 2), Twitter: numbered('Christmas Twitter', 3) },
  },
  {
    id: 'valentine',
    heading: "Valentine's Day",
    networks: {
      Facebook: [...numbered('Valentine FB', 2), 'Heart 200.png'],
      Twitter: [...numbered('Valentine Twitter', 2), 'Heart 128.png'],
      Instagram: ['Valentine IG.png'],
      General: ['Heart.jpg', 'Heart 160.png', 'Heart 250.png', 'Heart 320.png'],
    },
  },
]
