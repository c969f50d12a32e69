// The settings of the build. `.env.example` says what each is for, and nothing else gets into the script. Where there is no
// value, most addresses lead nowhere. What would cost somebody money, or lead astray, is made up for the sample network
// only, and a real one doesn't show it.
export const text = (name: string, fallback: string | false = ''): string =>
  __SETTINGS__[name] || fallback || ''

export const settings = {
  /** The host of the server's API, without a path. Empty: the host that serves the app. */
  apiHost: text('API_HOST'),
  /** The tiles of the maps. */
  tiles: text('TILES', '/tile/{z}/{x}/{y}.png'),
  /** The map provider, credited on each map. */
  openStreetMap: text('OPENSTREETMAP', 'https://openstreetmap.sandbox.test'),
  /** The outside map page that shows a point. */
  mapService: text('MAP_SERVICE', 'https://maps.sandbox.test/'),
  /** The place search of the maps. */
  geocoder: text('GEOCODER', '/geocoder/api'),
  /** Who helps when the app fails. */
  supportEmail: text('SUPPORT_EMAIL', 'support@sandbox.test'),
  /** The charity's page at the payment provider. */
  fundraisingPage: text('FUNDRAISING_PAGE', __SAMPLE__ && 'https://donate.sandbox.test/'),
  /** The payment provider's script that draws its donate buttons. */
  donateScript: text('DONATE_SCRIPT', __SAMPLE__ && '/provider/donate.js'),
  /** The ids of the charity's buttons at the provider, by the amounts that they suggest. */
  donateButtons: {
    '1': text('DONATE_BUTTON_1', __SAMPLE__ && 'SANDBOX000001'),
    '2': text('DONATE_BUTTON_2', __SAMPLE__ && 'SANDBOX000002'),
    '3': text('DONATE_BUTTON_3', __SAMPLE__ && 'SANDBOX000003'),
    '5': text('DONATE_BUTTON_5', __SAMPLE__ && 'SANDBOX000005'),
    '10': text('DONATE_BUTTON_10', __SAMPLE__ && 'SANDBOX000010'),
    '25': text('DONATE_BUTTON_25', __SAMPLE__ && 'SANDBOX000025'),
    '1510': text('DONATE_BUTTON_1510', __SAMPLE__ && 'SANDBOX001510'),
    '2510': text('DONATE_BUTTON_2510', __SAMPLE__ && 'SANDBOX002510'),
    any: text('DONATE_BUTTON_ANY', __SAMPLE__ && 'SANDBOX000ANY'),
  },
  /** The id of the button that sets up a monthly donation. */
  monthlyButton: text('MONTHLY_BUTTON', __SAMPLE__ && 'SANDBOXMONTH1'),
  /** The provider's sites, and the charity's id in its giving fund. */
  providerSite: text('PROVIDER_SITE', 'https://pay.sandbox.test'),
  providerImages: text('PROVIDER_IMAGES', '/provider'),
  providerNewsroom: text('PROVIDER_NEWSROOM', 'https://newsroom.pay.sandbox.test'),
  givingFundId: text('GIVING_FUND_ID', __SAMPLE__ && '1000'),
  /** The embedded player of the video that asks for donations. */
  appealVideo: text('APPEAL_VIDEO', __SAMPLE__ && '/video/appeal'),
  /** Where bank transfers go. */
  bankSortCode: text('BANK_SORT_CODE', __SAMPLE__ && '00-00-00'),
  bankAccountNumber: text('BANK_ACCOUNT_NUMBER', __SAMPLE__ && '00000000'),
  bankAccountName: text('BANK_ACCOUNT_NAME', __SAMPLE__ && 'Trovana Sandbox'),
  bankName: text('BANK_NAME', __SAMPLE__ && 'Sandbox Bank'),
  /** Where cheques go. The address begins with the addressee. */
  chequePayee: text('CHEQUE_PAYEE', __SAMPLE__ && 'Trovana Sandbox'),
  chequeAddress: text('CHEQUE_ADDRESS', __SAMPLE__ && 'The Treasurer, 1 Market Place, Ashcombe, SB1 1AA'),
  /** The scheme through which shops donate. */
  shoppingScheme: text('SHOPPING_SCHEME', __SAMPLE__ && 'https://shopping.sandbox.test'),
  /** The marketplace, and the charity's id there. */
  marketplace: text('MARKETPLACE', __SAMPLE__ && 'https://marketplace.sandbox.test'),
  marketplaceId: text('MARKETPLACE_ID', __SAMPLE__ && '1000'),
  /** The rubbish clearance firm that advertises with us. */
  advertPartner: text('ADVERT_PARTNER', 'https://clearance.sandbox.test'),
  /** The members' site and the host of its short links, as people write them. */
  memberSite: text('MEMBER_SITE', 'www.trovana.sandbox.test'),
  shortLinkHost: text('SHORT_LINK_HOST', 'short.sandbox.test'),
  /** The printing firm's order page for economy business cards. */
  cardPrinter: text('CARD_PRINTER', 'https://printer.sandbox.test/business-cards'),
  /** Where the posters, the business cards and the information pages' pictures and documents are. */
  filesHost: text('FILES_HOST', '/files'),
  /** The network's slogan, and its second tagline. */
  slogan: text('SLOGAN', 'Too good to bin? Pass it on!'),
  tagline: text('TAGLINE', 'Old things, new love.'),
  /** What the network is called on social media. */
  twitterHandle: text('TWITTER_HANDLE', '@trovana'),
  facebookName: text('FACEBOOK_NAME', 'Trovana'),
  /** WRAP's tool that works out the benefits of reuse. */
  wrapTool: text('WRAP_TOOL', 'https://wrap.sandbox.test/benefits-of-reuse'),
  /** The volunteers' wiki. */
  wiki: text('WIKI', 'https://wiki.sandbox.test'),
  /** Who looks after the list of spammers. */
  spammersEmail: text('SPAMMERS_EMAIL', 'spammers@sandbox.test'),
  /** The mail domain through which a partner network, TrashNothing, sends its members' posts. */
  trashNothingDomain: text('TRASHNOTHING_DOMAIN', 'partner.example.test'),
  /** The volunteers' forum. */
  forum: text('FORUM', 'https://forum.sandbox.test'),
  /** Where the volunteers agreed on their aims. */
  aimsTopic: text('AIMS_TOPIC', 'https://forum.sandbox.test/t/aims'),
  /** The members' discussion forum. */
  discussion: text('DISCUSSION', 'https://discussion.sandbox.test'),
  /** A page for volunteers only, with the link to their weekly video meeting. Empty: the notice has no link. */
  meeting: text('MEETING'),
  /** Who steps in when a community needs help with its moderating. */
  mentorsEmail: text('MENTORS_EMAIL', 'mentors@sandbox.test'),
  /** The shared document of texts for mails to all members. */
  suggestedAdmins: text('SUGGESTED_ADMINS', 'https://docs.sandbox.test/admins'),
  /** Who looks after communities that join or leave the network. */
  newGroupsEmail: text('NEW_GROUPS_EMAIL', 'newgroups@sandbox.test'),
  /** The charity's board. */
  boardEmail: text('BOARD_EMAIL', 'board@sandbox.test'),
  /** Who answers for what the network holds about people. */
  dataProtectionEmail: text('DATA_PROTECTION_EMAIL', 'dataprotection@sandbox.test'),
  /** Explains the format in which people get their data. */
  jsonFormat: text('JSON_FORMAT', 'https://json.sandbox.test'),
  /** Who looks after the servers. */
  technicalEmail: text('TECHNICAL_EMAIL', 'technical@sandbox.test'),
  /** The mail domain behind which Sign in with Apple hides addresses. */
  appleRelay: text('APPLE_RELAY', 'appleid.sandbox.test'),
  /** The app's own site, to which links and sign-ins lead back. Empty: the host that serves the app. */
  site: text('SITE'),
  /** The name of the app in the Android store, and its number in the Apple one. */
  androidApp: text('APP_ID', 'test.sandbox.tendrix'),
  appleApp: text('APPLE_APP', '1'),
  /** The stores, and how to update their apps by hand. */
  androidStore: text('ANDROID_STORE', 'https://android.sandbox.test'),
  appleStore: text('APPLE_STORE', 'https://apple.sandbox.test'),
  appleUpdates: text('APPLE_UPDATES', 'https://apple.sandbox.test/en-gb/HT202180'),
  androidUpdates: text('ANDROID_UPDATES', 'https://android.sandbox.test/googleplay/answer/113412?hl=en'),
  /** Google's client ids for the site and the iPhone app. Empty: no sign-in with Google. */
  googleClient: text('GOOGLE_CLIENT', __SAMPLE__ && 'sandbox'),
  googleClientIos: text('GOOGLE_CLIENT_IOS', __SAMPLE__ && 'sandbox'),
  /** Yahoo's authorisation page, and the app's client id there. Empty: no sign-in with Yahoo. */
  yahooAddress: text('YAHOO_ADDRESS', __SAMPLE__ && '/yahoo/sign-in'),
  yahooClient: text('YAHOO_CLIENT', __SAMPLE__ && 'sandbox'),
  /** The hosting sponsors, credited in the footer. */
  krystal: text('KRYSTAL', 'https://krystal.sandbox.test'),
  mythicBeasts: text('MYTHIC_BEASTS', 'https://mythic-beasts.sandbox.test'),
  /** The charity's reference at the tax authority. */
  charityReference: text('CHARITY_REFERENCE', __SAMPLE__ && 'XT00000'),
  /** The site that serves Facebook's embedded posts. */
  facebookEmbeds: text('FACEBOOK_EMBEDS', __SAMPLE__ && '/facebook'),
  /** Where moderators can try out a regular expression. */
  regexTester: text('REGEX_TESTER', 'https://regex.sandbox.test'),
  /** A site on which an area can be drawn and read out as WKT. */
  polygonDrawing: text('POLYGON_DRAWING', 'https://polygons.sandbox.test'),
  /** The development site, which administrators can open as a member. Empty: they get no such link. */
  developmentSite: text('DEVELOPMENT_SITE'),
  /** The social network on which communities have pages. */
  facebook: text('FACEBOOK', 'https://facebook.sandbox.test'),
  /** Its rules for apps that manage pages. */
  facebookGuidelines: text('FACEBOOK_GUIDELINES', 'https://facebook.sandbox.test/guidelines'),
  /** The network's own pages elsewhere. */
  facebookPage: text('FACEBOOK_PAGE', 'https://facebook.sandbox.test'),
  twitterPage: text('TWITTER_PAGE', 'https://twitter.sandbox.test'),
  sourceCode: text('SOURCE_CODE', 'https://github.sandbox.test'),
  /** The pages on which other networks let people share a link. */
  sharePages: {
    facebook: text('SHARE_FACEBOOK', 'https://facebook.sandbox.test/share'),
    twitter: text('SHARE_TWITTER', 'https://twitter.sandbox.test/share'),
    whatsapp: text('SHARE_WHATSAPP', 'https://whatsapp.sandbox.test/share'),
    pinterest: text('SHARE_PINTEREST', 'https://pinterest.sandbox.test/share'),
    telegram: text('SHARE_TELEGRAM', 'https://telegram.sandbox.test/share'),
    skype: text('SHARE_SKYPE', 'https://skype.sandbox.test/share'),
    googleplus: text('SHARE_GOOGLEPLUS', 'https://googleplus.sandbox.test/share'),
  },
  /** Takes the tags of a session for the session-replay service, as JSON. Empty: nothing is sent. */
  replayUrl: text('REPLAY_URL'),
  /** Takes reports of refused requests and of crashes, as JSON. Empty: nothing is reported. */
  reportUrl: text('REPORT_URL'),
  /** Takes page views: the pattern of the route, never its values. Empty: nothing is counted. */
  statisticsUrl: text('STATISTICS_URL'),
}

/** When the build was made. */
export const buildDate = __BUILD_DATE__
