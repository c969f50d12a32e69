// The outside addresses and names that only the information pages use. They are settings of the build like those
// in utils/settings.ts, and are kept here so that they load with these pages.
import { text } from '@/utils/settings'

/**
 * Derives the default host from the setting's name, so an entry needs only one string:
 * NEWSLETTER_SIGN_UP becomes newsletter-sign-up. `replaceAll` matters for names with several
 * underscores, as `replace` with a string would change only the first. The setting itself is
 * looked up under the unchanged name.
 */
const address = (name: string) =>
  text(name, `https://${name.toLowerCase().replaceAll('_', '-')}.sandbox.test`)

/**
 * The property name is what pages use, and the string is the name of the setting. Renaming the
 * string therefore changes both the setting that is read and, for `address`, the default host,
 * while renaming the property affects only the code that uses it. Mail addresses and display names
 * go through `text`, because their defaults can't be derived from the name. The three players fall
 * back to a local path only where `__SAMPLE__` is true. Elsewhere their fallback is false, not a
 * path. The values are read once, when this module loads.
 */
export const links = {
  councilsEmail: text('COUNCILS_EMAIL', 'councils@sandbox.test'),
  mediaEmail: text('MEDIA_EMAIL', 'media@sandbox.test'),
  newsletterArchive: address('NEWSLETTER_ARCHIVE'),
  newsletterSignUp: address('NEWSLETTER_SIGN_UP'),
  linkedIn: address('LINKEDIN_PAGE'),
  videoChannel: address('VIDEO_CHANNEL'),

  // Privacy and disclaimer.
  cookieAdvice: address('COOKIE_ADVICE'),
  errorServiceName: text('ERROR_SERVICE_NAME', 'Error reports'),
  errorService: address('ERROR_SERVICE'),
  errorServiceGuidance: address('ERROR_SERVICE_GUIDANCE'),
  errorServicePrivacy: address('ERROR_SERVICE_PRIVACY'),
  replayServiceName: text('REPLAY_SERVICE_NAME', 'Session replay'),
  replayService: address('REPLAY_SERVICE'),
  replayAssessment: address('REPLAY_ASSESSMENT'),
  replayOptOut: address('REPLAY_OPT_OUT'),
  jobsPartnerName: text('JOBS_PARTNER_NAME', 'Sandbox Jobs'),
  jobsPartner: address('JOBS_PARTNER'),
  wasteGuidance: address('WASTE_GUIDANCE'),
  fraudReporting: address('FRAUD_REPORTING'),

  // Research that the focus reports cite.
  bulkyWasteResearch: address('BULKY_WASTE_RESEARCH'),
  partnershipGuide: address('PARTNERSHIP_GUIDE'),
  buckinghamshireStudy: address('BUCKINGHAMSHIRE_STUDY'),
  furnitureStudy: address('FURNITURE_STUDY'),
  housingSoftware: address('HOUSING_SOFTWARE'),
  housingArticle: address('HOUSING_ARTICLE'),

  // What councils and local groups have published.
  liverpoolBulkyWaste: address('LIVERPOOL_BULKY_WASTE'),
  richmondBulkyWaste: address('RICHMOND_BULKY_WASTE'),
  bedfordshireBulkyWaste: address('BEDFORDSHIRE_BULKY_WASTE'),
  edenBulkyWaste: address('EDEN_BULKY_WASTE'),
  birminghamBulkyWaste: address('BIRMINGHAM_BULKY_WASTE'),
  recyclingAToZ: address('RECYCLING_A_TO_Z'),
  wasteWizard: address('WASTE_WIZARD'),
  cumbriaGroup: address('CUMBRIA_GROUP'),
  cumbriaPartnership: address('CUMBRIA_PARTNERSHIP'),
  essexCampaign: address('ESSEX_CAMPAIGN'),
  essexDonating: address('ESSEX_DONATING'),
  essexChannel: address('ESSEX_CHANNEL'),
  suttonStrategy: address('SUTTON_STRATEGY'),
  suttonGroup: address('SUTTON_GROUP'),
  leafletDesign: address('LEAFLET_DESIGN'),
  radioFeature: address('RADIO_FEATURE'),

  // Photos and videos.
  photoSet: address('PHOTO_SET'),
  photographerName: text('PHOTOGRAPHER_NAME', 'the photographer'),
  photographer: address('PHOTOGRAPHER'),
  magazinePhotos: address('MAGAZINE_PHOTOS'),
  tipsVideo: address('TIPS_VIDEO'),
  findingVideo: address('FINDING_VIDEO'),
  givingVideo: address('GIVING_VIDEO'),
  promotionalPlayer: text('PROMOTIONAL_PLAYER', __SAMPLE__ && '/video/promotional'),
  essexPlayer: text('ESSEX_PLAYER', __SAMPLE__ && '/video/essex'),
  childrensPlayer: text('CHILDRENS_PLAYER', __SAMPLE__ && '/video/children'),
}
