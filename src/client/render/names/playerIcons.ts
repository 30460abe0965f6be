import { AllPlayers, NUKE_UNIT_TYPES } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";

interface ImageIcon {
  readonly id:
    | "crown"
    | "traitor"
    | "disconnected"
    | "alliance"
    | "alliance-request"
    | "target"
    | "embargo"
    | "nuke";
  readonly kind: "image";
  readonly src: string;
}

interface EmojiIcon {
  readonly id: "emoji";
  readonly kind: "emoji";
  readonly text: string;
}

/** An icon beside a player's name. */
export type PlayerIcon = ImageIcon | EmojiIcon;

interface Subject {
  readonly game: GameView;
  readonly player: PlayerView;
  readonly includeAllianceIcon: boolean;
  /** The player who gets the crown icon. */
  readonly firstPlace: PlayerView | null;
  /** Panels are always dark and need light icons. On the map the icons depend on the mode. */
  readonly onPanel?: boolean;
}

/** The icons for the state of `player`, and for the relation to this page's player. */
export function getPlayerIcons({
  game,
  player,
  includeAllianceIcon,
  firstPlace,
  onPanel = false,
}: Subject): PlayerIcon[] {
  const me = game.myPlayer();
  const settings = game.config().userSettings();
  const tone = onPanel || settings.darkMode() ? "White" : "Black";
  const icons: PlayerIcon[] = [];
  const add = (id: ImageIcon["id"], picture: string) => {
    icons.push({ id, kind: "image", src: `/images/${picture}.svg` });
  };

  if (player === firstPlace) add("crown", "CrownIcon");
  if (player.isTraitor()) add("traitor", "TraitorIcon");
  if (player.isDisconnected()) add("disconnected", "DisconnectedIcon");
  if (includeAllianceIcon && me?.isAlliedWith(player)) add("alliance", "AllianceIcon");
  if (me && player.isRequestingAllianceWith(me)) {
    add("alliance-request", `AllianceRequest${tone}Icon`);
  }
  if (me?.transitiveTargets().includes(player)) add("target", "TargetIcon");
  const emoji = settings.emojis() && emojiFor(me, player);
  if (emoji) icons.push({ id: "emoji", kind: "emoji", text: emoji });
  if (me?.hasEmbargo(player)) add("embargo", `Embargo${tone}Icon`);
  if (player !== me) {
    const nukes = player.units(...NUKE_UNIT_TYPES.types);
    const isThreat = nukes.some((nuke) => {
      const target = nuke.targetTile();
      return me && target !== undefined && game.ownerID(target) === me.smallID();
    });
    if (nukes.length > 0) add("nuke", isThreat ? "NukeIconRed" : "NukeIconWhite");
  }
  return icons;
}

function emojiFor(me: PlayerView | null, player: PlayerView): string | undefined {
  return player
    .outgoingEmojis()
    .find(({ recipientID }) => recipientID === AllPlayers || recipientID === me?.smallID())
    ?.message;
}

/** The player with the most land. Null while there are no players. */
export function findLargestPlayer(game: GameView): PlayerView | null {
  let largest: PlayerView | null = null;
  for (const player of game.playerViews()) {
    if (!largest || player.numTilesOwned() > largest.numTilesOwned()) largest = player;
  }
  return largest;
}
