/*
 * Describes the contents box of the council pages as a tree of labels and paths. Small builders
 * add the shared path prefix and turn section ids into links with a fragment, so the entries state
 * only their own part. The tree is built once, when the module loads.
 */
import { SOCIAL_IMAGES } from './socialImages'

interface Entry {
  text: string
  to: string
  /**
   * Holds pages of their own, as under `why`, or sections of the same page, which differ only in
   * the fragment.
   */
  children?: Entry[]
  /** Its children are listed only while its page is open, to keep the box short. */
  folded?: boolean
}

const page = (path: string, text: string): Entry => ({ text, to: `/councils/${path}` })

/**
 * For example, `graphics` with the section `logos` gets a child that leads to
 * /councils/graphics#logos. The children keep the order in which the sections are written. Each
 * key must equal the id of an element on that page, or the link opens the page without going to
 * the section.
 */
function pageWithSections(path: string, text: string, sections: Record<string, string>): Entry {
  const children = Object.entries(sections).map(([id, heading]) => page(`${path}#${id}`, heading))
  return { ...page(path, text), children, folded: true }
}

/**
 * Where an entry spreads a built page, what it overrides must follow the spread: `keylinks` stays
 * unfolded only because its `folded: false` comes last. The sections of `socialmedia` come from
 * SOCIAL_IMAGES, so a new item there is listed here too.
 */
export const CONTENTS: Entry[] = [
  page('overview', 'An overview of Trovana'),
  {
    ...page('why', 'Why use Trovana?  What’s in it for councils?'),
    children: [
      page('casestudies/cumbria', 'Case study - Cumbria'),
      page('casestudies/essex', 'Case study - Essex'),
      page('casestudies/sutton', 'Case study - Sutton'),
      page('bulkywaste', 'Trovana Focus - Bulky Waste'),
      page('socialhousing', 'Trovana Focus - Social Housing'),
      page('climate-emergency', 'Trovana Focus - Climate Emergency'),
    ],
  },
  page('volunteers', 'Working with Trovana volunteers'),
  {
    ...pageWithSections('keylinks', 'Key website links', {
      communities: 'Links to Trovana Communities',
      shortlinks: 'Shortlinks',
      livestats: 'Live stats',
      heatmap: 'Heatmap',
    }),
    folded: false,
  },
  pageWithSections('workbest', 'Making Trovana work best for your council', {
    reduceflytipping: 'Reducing fly-tipping',
    makingvisible: 'Making Trovana visible',
    residents: 'Talking to residents',
    bulkywaste: 'Bulky waste',
    hws: 'Recycling centres',
    across: 'Other departments',
    promoting: 'Promoting your events',
    christmas: 'Christmas toolkit',
    valentine: "Valentine's Day toolkit",
  }),
  page('giveandtake', 'Run a Give and Take day'),
  pageWithSections('graphics', 'Graphics, logos and badges', {
    guidelines: 'Guidelines',
    graphics: 'Graphics',
    logos: 'Logos',
    badges: 'Badges',
  }),
  pageWithSections('photosvideos', 'Photos and videos', { photos: 'Photos', videos: 'Videos' }),
  page('posters', 'Posters'),
  page('banners', 'Banners'),
  page('businesscards', 'Business cards'),
  pageWithSections(
    'socialmedia',
    'Social media',
    Object.fromEntries(SOCIAL_IMAGES.map(({ id, heading }) => [id, heading])),
  ),
  page('pressrelease', 'Template press release'),
  page('stories', 'User stories'),
  page('othercouncils', 'Example promotional material from other councils'),
  page('bestpractice', 'Sharing best practice'),
]
