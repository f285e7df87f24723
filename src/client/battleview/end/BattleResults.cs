using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Collects the results of a battle and opens the screen that shows them.</summary>
public static class BattleResults
{
    /// <summary>Shows the result of a battle that is still on the board and that doesn't count for a player's progress.</summary>
    /// <inheritdoc cref="Open(ValueTuple{List{UnitEndResult}, UnitEndResult}, int, int?, LootResult, Action, Action)"/>
    public static void Open(KalnMainView battle, BattleEndReason reason, Action? onScreenClosed, Action? onRetry)
    {
        var results = GetUnitResults(battle, Globals.Get().unitProgression, reason);
        foreach (var result in results.Heroes) (result.XpBefore, result.TotalXpGained) = (default, 0);
        Open(results, reason == BattleEndReason.PlayerWon ? GetStars(results.Heroes) : 0, null, null, onScreenClosed, onRetry);
    }

    /// <param name="stars">0 for a defeat.</param>
    /// <param name="lightningVictoryTurns">The number of turns in which the battle had to be won for additional rewards; null if it took longer.</param>
    /// <param name="loot">Null if the battle gives no rewards.</param>
    /// <param name="onScreenClosed">Continues after the screen. Without an action its button is hidden, as with <paramref name="onRetry"/>.</param>
    public static void Open((List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) results, int stars, int? lightningVictoryTurns, LootResult? loot, Action? onScreenClosed, Action? onRetry)
    {
        var menus = Globals.Get().menuSystems;
        var screen = menus!.BattleMenus.kalnBattleEnd.Get()!;
        menus!.BattleMenus.kalnGameHud.Try(hud => hud.Hide());
        menus!.BattleMenus.kalnUnitHudsContainer.Try(bars => bars.Hide());
        var speed = Clock.Scale;
        TimeScaler.SetTimeScale(1);
        if (stars > 0)
            screen.ShowVictory(
                stars, lightningVictoryTurns != null, lightningVictoryTurns, results, loot, null, -1, onRetry == null, Leave(onScreenClosed), Leave(onRetry), null, CampaignType.Standard, null, null);
        else screen.ShowDefeat(results, loot, null, -1, onRetry == null, Leave(onScreenClosed), Leave(onRetry), null, CampaignType.Standard, null, null);

        Action? Leave(Action? then) => then == null ? null : () =>
        {
            screen.Hide();
            // The screen is destroyed instead of only hidden, because code that waits for the end of a battle looks for any existing result screen.
            EngineObject.Destroy(screen.SceneObject);
            TimeScaler.SetTimeScale(speed);
            then();
        };
    }

    /// <summary>The results of the player's heroes, in the order of the match, and of the machine of war. After a surrender they gain no experience.</summary>
    /// <param name="units">The player's units.</param>
    public static (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) GetUnitResults(KalnMainView battle, IUnitProgression? units, BattleEndReason reason)
    {
        var (state, logger) = (battle.Runner.Match.GetState(), Globals.Get().logger);
        GetStatistics(battle).PutPlayerAndEnemyUnits(
            out var heroes, out var enemies, out var machine, out var enemyMachine, playerUnitsIncludeNonHeroes: false, enemyUnitsIncludeNonHeroes: true);
        var results = GameModeSourceTool.GetUnitsResults(
            state, logger, heroes, enemies, machine, enemyMachine, units!, null, calculateXp: reason != BattleEndReason.Surrender);
        heroes.ReturnToPool();
        enemies.ReturnToPool();
        return results;
    }

    public static IBattleStatisticQuery GetStatistics(KalnMainView battle) =>
        new BattleStatisticQuery(battle.Runner.Match.GetState(), battle.Runner, Globals.Get().logger, GameMode.Campaign, useCache: true);

    public static int GetStars(List<UnitEndResult> heroes) => CampaignGameModeSource.GetStarsOfBattle(heroes.Count(result => result.IsDead));
}
