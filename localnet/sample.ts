/** The recovery phrase of the seeded wallet. It is printed at every start, so it must never hold real money. */
export const samplePhrase =
  'poet enhance clap immense start tonight fluid artist fix mean law joy sentence gift super toss caution virtual wedding mask dignity student cram lobster';

/** What the phrase gives for its keys. It stands here too because deriving it takes time at every start. */
export const sampleSeed = '4de54f9e891b452b60435c239ac68b4f3530a7b4a9ea92abf467085977ebdf30';
