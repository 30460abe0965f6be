/*
 * Routes each request for a colour to one of four allocators. A player in a team gets a colour
 * from the team allocator, which also provides the team's own colour, and the others get one from
 * the allocator of their type. The allocators belong to the instance, so themes that share an
 * instance also share its assignments.
 */
import { PlayerType, type Team } from "../../../protocol/vocabulary";
import type { Color } from "./Color";
import { ColorAllocator } from "./ColorAllocator";
import { botPalette, fallbackPalette, humanPalette, nationPalette } from "./playerPalettes";
import type { ColoredPlayer } from "./Theme";

/** Assigns colours to the teams and players of a match. */
export class MatchColors {
  private readonly humanColorAllocator = new ColorAllocator(humanPalette, fallbackPalette);
  private readonly botColorAllocator = new ColorAllocator(botPalette, botPalette);
  private readonly teamColorAllocator = new ColorAllocator(humanPalette, fallbackPalette);
  private readonly nationColorAllocator = new ColorAllocator(nationPalette, nationPalette);

  ofTeam(team: Team): Color {
    return this.teamColorAllocator.assignTeamColor(team);
  }

  ofPlayer(player: ColoredPlayer): Color {
    const team = player.team();
    // This must come before the switch: a bot in a team gets a colour of the team, not one of
    // `botPalette`.
    if (team !== null) return this.teamColorAllocator.assignTeamPlayerColor(team, player.id());
    switch (player.type()) {
      case PlayerType.Human:
        return this.humanColorAllocator.assignColor(player.id());
      case PlayerType.Bot:
        return this.botColorAllocator.assignColor(player.id());
      case PlayerType.Nation:
        return this.nationColorAllocator.assignColor(player.id());
    }
  }
}
