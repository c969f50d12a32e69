/**
 * Holds the wording for adding and editing events and volunteering opportunities, as plain
 * constants without state. The two entries of `DIALOG_TEXTS` have the same keys, so one form can
 * serve both kinds. The notice about national opportunities stands apart and has no counterpart
 * for events.
 */
export const NATIONAL =
  'This is a national volunteer opportunity which will go out to all communities. Please review carefully.'

/**
 * The two keys equal the `name` values of `HappeningKind`, so a kind's name finds its texts. A
 * field added to one entry needs a match in the other, or code that reads it for either kind no
 * longer type-checks. `thanks` is a list, with one string for events and two for opportunities, so
 * its length can't be assumed.
 */
export const DIALOG_TEXTS = {
  communityevent: {
    addHeading: 'Add Event',
    editHeading: 'Edit Event',
    addButton: 'Add Event',
    addedHeading: 'Your event has been added',
    thanks: [
      "One of our volunteers will check over your event, and then we'll publicise it to other trovanars.  Hope it goes well!",
    ],
    joinFirst: 'You add an event to one of your communities, so please join one first.',
    forbidden: 'This community has chosen not to allow Community Events.',
    titleLabel: "What's the event's name?",
    title: 'Give the event a short title',
    description:
      'Let people know what the event is - why they should come, what to expect, and any admission charge or fee (we only approve free or cheap events).',
    location: 'Where is it being held? Add a postcode to make sure people can find you!',
    dates: 'You can add multiple dates if the event occurs several times.',
  },
  volunteering: {
    addHeading: 'Add Volunteer Opportunity',
    editHeading: 'Edit Volunteer Opportunity',
    addButton: 'Add Opportunity',
    addedHeading: 'Your opportunity has been added',
    thanks: [
      "One of our volunteers will check over your opportunity, and then we'll publicise it to other trovanars.",
      'Hope you find someone!  Please make sure you get back to everyone who replies, so that they feel good about your organisation (and Trovana!).',
    ],
    joinFirst: 'You add an opportunity to one of your communities, so please join one first.',
    forbidden: 'This community has chosen not to allow Volunteer Opportunities.',
    titleLabel: "What's the opportunity?",
    title: 'Give the opportunity a short title',
    description:
      "Please let people know what the opportunity is - any organisation which is involved, what you'd like them to do, and why they might like to do it.",
    location: 'Where does the volunteering happen? Add a postcode to make sure people can find you!',
    dates: 'You can add multiple dates if the opportunity occurs several times.',
  },
}
