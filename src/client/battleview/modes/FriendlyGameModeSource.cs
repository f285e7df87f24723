/*
 * Supplies the battle with its board, opponents and line-ups from one fixed match configuration,
 * and reports the outcome to the player's progression. HandleLoadBattle sets Battle,
 * HandleStartMatch then writes the chosen heroes and the start time into it, and
 * HandleFinishBattle completes the match and returns the action that opens the end screen. A retry
 * meets the same opponents on the same board, because the opposing line-up is built once with this
 * object.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A match against another player's team, which costs nothing and gives only experience. It starts without asking the server.</summary>
public sealed class FriendlyGameModeSource(GameModeServices services, FriendlyMatchConfig friendlyMatchConfig) : APlayerGameModeSource(services)
{
    /// <summary>
    /// MostUnits also forms the key of the last fallback in GetBattleLineup, currently "5", so
    /// changing the limit changes which stored line-up is read.
    /// </summary>
    private const int LeastUnits = 3, MostUnits = 5;

    private readonly List<IUnitModel> _opponentLineup = friendlyMatchConfig.opponentProgressionData.GetPublicProfileLineup(
        services.Player.UnitProgression, services.Player.itemProgression, services.Logger, friendlyMatchConfig.lineup);

    public override string Name => "Friendly";
    public override GameMode BattleGameMode => GameMode.Friendly;
    public override GameModeOptions Options => new();
    public override string GetBoardId() => friendlyMatchConfig.boardId;
    public override int GetSpawnPointSetIndex() => friendlyMatchConfig.spawnPointsSet;
    public override bool HasUnlockedMachinesOfWar => SupportsMachinesOfWar;

    public override int MinUnitsNeededToStartBattle => LeastUnits;
    public override int MaxUnitsPossibleToStartBattle => MostUnits;
    public override List<string> GetUnlockedUnits() => GetUnlockedUnitsAndMachines();
    /// <summary>
    /// Takes the first stored line-up that isn't empty: the one for friendly matches, then the one
    /// for PvP, then the general one. The index is ignored.
    /// </summary>
    public override string[] GetBattleLineup(int lineupIndex)
    {
        foreach (var name in (ReadOnlySpan<string>)[UnitsDto.FRIENDLY_MATCH_LINEUP_KEY, UnitsDto.PVP_LINEUP_KEY])
            if (Units.GetBattleLineup(name) is { Length: > 0 } lineup) return lineup;
        return Units.GetBattleLineup($"{MostUnits}");
    }

    /// <summary>
    /// Opponents are built from the other player's progression, all others from the player's own.
    /// LoadBattleInternal passes the negated isExtraEnemyUnit, so extra enemies also come from the
    /// player's Units.
    /// </summary>
    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false) => isPvpEnemyUnit
        ? PvpGameModeSource.GetOpponentUnit(friendlyMatchConfig.opponentProgressionData, unitId, Services, "FriendlyModeSource") : Units.GetUnitOfAnyKind(unitId!, true);

    /// <summary>The difficulty isn't shown, because nothing can be lost.</summary>
    public override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions() => new() { supportsMachinesOfWar = true, isOnlineOnly = false };

    public override void HandleLoadBattle() => Battle = Player.FriendlyMatchProgression.LoadFriendlyBattle();

    /// <summary>A new attempt has its own start time.</summary>
    public override void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart)
    {
        // The unit IDs are known only once continueMatchStart has returned, so the continuation is
        // wrapped to store them in Battle, and its result is passed on unchanged.
        base.HandleStartMatch(() =>
        {
            var start = continueMatchStart();
            Battle?.SetHeroes([.. start.UnitIds], Units);
            return start;
        });
        Battle?.SetBattleStartTime();
    }

    // Does nothing, because leaving the game during the match has no costs.
    public override void UseMunitions(int amount) { }
    public override void SetPlayerHp(OrderedDictionary<string, int> playerUnitHealth, OrderedDictionary<string, int> playerUnitsHpPct) { }

    /// <summary>Each attempt has the same configuration.</summary>
    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false) => CreateBuilder().GetPvpLevelConfig(
        "FriendlyBattle", friendlyMatchConfig.boardId, friendlyMatchConfig.spawnPointsSet, _opponentLineup, null, (unitId, isExtraEnemyUnit) => GetUnitModel(unitId, !isExtraEnemyUnit),
        Player.resourceProgression.GetResourceAmount(ResourceType.machinesOfWarAmmo), GetEnvironmentAbilities(), null, null, opponentUnitIdPostFix: PvpGameModeSource.PVP_UNIT_POST_FIX);

    /// <summary>
    /// Only PlayerWon counts as a win; every other reason, such as a surrender or running out of
    /// rounds, is recorded as Fail. A surrender also gives no experience, while an ordinary defeat
    /// does.
    /// </summary>
    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        var results = Describe(battle, calculateXp: playerEndReason != BattleEndReason.Surrender, excludePresence: true);
        var opponent = friendlyMatchConfig.opponentProgressionData;
        Player.FriendlyMatchProgression.CompleteFriendlyBattle(results.End, playerEndReason == BattleEndReason.PlayerWon ? BattleOutcome.Win : BattleOutcome.Fail, opponent.userId ?? "");
        // Has to follow CompleteFriendlyBattle, because the total experience is set only when it
        // is granted.
        results.ShowXpAfter(Units);
        // The results are already recorded here, so this action only displays them. Retry is
        // offered after a defeat too, with the same callback as after a victory.
        return () => BattleMenus.ShowFriendlyBattleEnd(
            playerEndReason == BattleEndReason.PlayerWon, results.Units, opponent.avatar, opponent.displayName ?? "", opponent.userId ?? "", battle.View.OnBattleRetryAfterVictory,
            battle.View.EndBattleAndGoToMeta, showRetry: true, loadNewMapOnRetry: false, results.Modifiers);
    }
}
