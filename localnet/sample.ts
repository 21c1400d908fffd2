/** The recovery phrase of the seeded wallet. It is printed at every start, so it must never hold real money. */
export const samplePhrase =
  'poet enhance clap immense start tonight fluid artist fix mean law joy sentence gift super toss caution virtual wedding mask dignity student cram lobster';
