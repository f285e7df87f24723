using KalnBattle;

namespace KalnMeta;

/// <summary>The battles of live events as the content has them, for whoever tests them where no server tells its own.</summary>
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
            // Sets without boards are the armies that come over live matches. Only the legendary event asks for more than to survive.
            gameMode = $"{(battle.Objectives is { Count: > 0 } ? GameMode.LegendaryEvent : GameMode.Survival)}", eventId = set.Key, boardIds = [battle.boardId], waves = battle.waves,
            disallowedFactions = battle.disallowedFactions,
        })),
    ]);
}
