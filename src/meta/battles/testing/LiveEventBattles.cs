using KalnBattle;

namespace KalnMeta;

/// <summary>Lists the battles of live events from the content, for tests without a server.</summary>
public static class LiveEventBattles
{
    public static CheatListBattleRunnerConfigsData List(GameConfigDto config) => new(
    [
        .. config.battles.campaigns.GetValueOrDefault(CampaignType.Event, []).SelectMany(campaign => campaign.battles.Select(battle => new BattleRunnerBattleConfigDto
        {
            gameMode = $"{GameMode.CampaignEvent}", eventId = campaign.id, boardIds = [battle.boardId], spawnPointSetIndex = battle.spawnPointsSet, enemies = battle.units[0], bossId = battle.boss,
            requiredUnits = battle.requiredUnits,
        })),
        .. (config.battles.battleSets ?? []).SelectMany(set => set.Value.Where(battle => !string.IsNullOrEmpty(battle.boardId)).Select(battle => new BattleRunnerBattleConfigDto
        {
            // Sets without boards are the armies of live matches. Only battles of the legendary event have objectives beside surviving.
            gameMode = $"{(battle.Objectives is { Count: > 0 } ? GameMode.LegendaryEvent : GameMode.Survival)}", eventId = set.Key, boardIds = [battle.boardId], waves = battle.waves,
            disallowedFactions = battle.disallowedFactions,
        })),
    ]);
}
