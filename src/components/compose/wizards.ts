/** What differs between giving and asking. */
export const WIZARDS = {
  Offer: {
    path: '/give',
    heading: 'First, tell us about your item',
    deleteLabel: 'Delete last item',
    placeholder: "e.g. colour, condition, size, whether it's working etc.",
    communityText: "We'll show your offer on this community first:",
  },
  Wanted: {
    path: '/find',
    heading: 'First, what are you looking for?',
    deleteLabel: 'Delete item',
    placeholder: "Explain what you're looking for, and why you'd like it.",
    communityText: "We'll put anything you post on here, and search this community and others nearby.",
  },
}

/**
 * Serves both as the key into WIZARDS and as the post type by which the drafts are looked up, so
 * the keys above must stay equal to the post types.
 */
export type WizardType = keyof typeof WIZARDS
