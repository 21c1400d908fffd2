import avocado from '../../../assets/avatars/avocado.webp';
import balloon from '../../../assets/avatars/balloon.webp';
import bee from '../../../assets/avatars/bee.webp';
import boat from '../../../assets/avatars/boat.webp';
import butterfly from '../../../assets/avatars/butterfly.webp';
import cactus from '../../../assets/avatars/cactus.webp';
import cherries from '../../../assets/avatars/cherries.webp';
import cup from '../../../assets/avatars/cup.webp';
import fish from '../../../assets/avatars/fish.webp';
import flamingo from '../../../assets/avatars/flamingo.webp';
import fox from '../../../assets/avatars/fox.webp';
import frog from '../../../assets/avatars/frog.webp';
import iceCream from '../../../assets/avatars/iceCream.webp';
import koala from '../../../assets/avatars/koala.webp';
import lighthouse from '../../../assets/avatars/lighthouse.webp';
import mushroom from '../../../assets/avatars/mushroom.webp';
import octopus from '../../../assets/avatars/octopus.webp';
import owl from '../../../assets/avatars/owl.webp';
import penguin from '../../../assets/avatars/penguin.webp';
import pineapple from '../../../assets/avatars/pineapple.webp';
import planet from '../../../assets/avatars/planet.webp';
import rabbit from '../../../assets/avatars/rabbit.webp';
import rocket from '../../../assets/avatars/rocket.webp';
import snail from '../../../assets/avatars/snail.webp';
import sunflower from '../../../assets/avatars/sunflower.webp';
import tulip from '../../../assets/avatars/tulip.webp';
import turtle from '../../../assets/avatars/turtle.webp';
import umbrella from '../../../assets/avatars/umbrella.webp';
import watermelon from '../../../assets/avatars/watermelon.webp';
import whale from '../../../assets/avatars/whale.webp';

/** Wallet settings store the index, so the order stays, and new pictures go to the end. */
export const avatarImages = [
  fox,
  cactus,
  whale,
  balloon,
  mushroom,
  penguin,
  rocket,
  owl,
  cherries,
  frog,
  umbrella,
  bee,
  avocado,
  planet,
  rabbit,
  sunflower,
  boat,
  koala,
  watermelon,
  snail,
  cup,
  octopus,
  pineapple,
  turtle,
  lighthouse,
  butterfly,
  tulip,
  fish,
  iceCream,
  flamingo,
] as const;
