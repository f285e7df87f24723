/*
 * Runs an arena battle against a team that is built once from the encounter's progression data.
 * That team supplies the enemy power and the battle configuration, while GetUnitModel looks up
 * single units of either side by their battle ids. The arena progression is told when the battle
 * is loaded, when it starts and how it ends, and the encounter's id ties the loading to the end.
 * HandleFinishBattle reports the result first and returns an action that shows the end screen,
 * which receives the new position as a task.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A battle of the arena against another player's team, which the computer controls.</summary>
public sealed class PvpGameModeSource(GameModeServices services, PvpEncounter encounter) : AGameModeSource(services)
{
    /// <summary>Marks the opponent's units, because the player's own may have the same IDs.</summary>
    public const string PVP_UNIT_POST_FIX = ":pvp";

    private const int LeastUnits = 3, MostUnits = 5;

    /// <summary>
    /// Built together with this object and used for both the enemy power and the battle
    /// configuration, so the power shown belongs to the team that is fought.
    /// </summary>
    private readonly List<IUnitModel> _opponentLineup =
        encounter.opponentProgressionData.GetPublicProfileLineup(services.Player.UnitProgression, services.Player.itemProgression, services.Logger);
    private readonly IUnitModel? _opponentMachineOfWarLineup =
        encounter.opponentProgressionData.GetPublicProfileMachineOfWarLineup(services.Player.UnitProgression, services.Player.itemProgression, services.Logger);

    private IPvpProgression Arena => Player.pvpProgression;
    private int EnemyPower => _opponentLineup.Sum(unit => unit.GetPower()) + (_opponentMachineOfWarLineup?.GetPower() ?? 0);

    public override string Name => "PvP";
    public override GameMode BattleGameMode => GameMode.PvP;
    public override GameModeOptions Options
    {
        get
        {
            var options = base.Options;
            (options.IsPaidWhenLoaded, options.SurrenderWarning) = (true, "UI/PauseMenu_CountsAsDefeat");
            return options;
        }
    }

    public override string? GetBoardId() => encounter.boardId;
    public override int GetSpawnPointSetIndex() => encounter.spawnPointsSet;
    public override bool IsRetryFromPauseMenuEnabled => false;
    public override bool CanRetryConsideringCostsAndOtherRequirements() => false;
    public override bool IsSurrenderTreatedAsDefeat => true;

    // The player's units
    public override int MinUnitsNeededToStartBattle => LeastUnits;
    public override int MaxUnitsPossibleToStartBattle => MostUnits;
    public override List<string> GetUnlockedUnits() => GetUnlockedUnitsAndMachines();
    /// <summary>
    /// Without a saved arena line-up, the one stored under "5" is proposed, the text of MostUnits.
    /// Changing that constant therefore also changes which saved line-up is read.
    /// </summary>
    public override string[] GetBattleLineup(int lineupIndex) =>
        Units.GetBattleLineup(UnitsDto.PVP_LINEUP_KEY) is { Length: > 0 } lineup ? lineup : Units.GetBattleLineup($"{MostUnits}");
    public override string? GetBattleMachineOfWarLineup() => Units.GetBattleMachineOfWarLineup(UnitsDto.PVP_LINEUP_KEY);

    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false) => isPvpEnemyUnit
        ? GetOpponentUnit(encounter.opponentProgressionData, unitId, Services, "PvpModeSource") : Units.GetUnitOfAnyKind(unitId!, true);

    /// <param name="unitId">The ID that the unit has in the battle.</param>
    internal static IUnitModel GetOpponentUnit(PvpOpponentProgressionData opponent, string? unitId, GameModeServices services, string source)
    {
        // Two parts are removed from the battle id, first the postfix and then the level, because
        // opponent.units is looked up by the bare id. With either left in, the search would miss
        // and end in the error below.
        var pureUnitId = UnitNamingConventions.GetUnitIdWithoutLevel(unitId!.Replace(PVP_UNIT_POST_FIX, "", StringComparison.Ordinal));
        // Creates a new model on each call, so two lookups of the same unit don't return the same
        // instance.
        if (opponent.units.TryGetValue(pureUnitId, out var unit)) return new PvpUnitModel(unit, opponent.items, services.Player.UnitProgression, services.Player.itemProgression, services.Logger!);
        services.Logger.Log(
            $"{source}.GetUnitModel: unknown unitId", LogTopic.PvP, LogLevel.Error,
            StackDict.New("unitId", unitId, "pureUnitId", pureUnitId, "knownUnits", $"[{string.Join(", ", opponent.GetKnownUnitIds())}]"));
        // The battle can continue with the player's own unit of that name instead.
        return services.Player.UnitProgression.GetUnitOfAnyKind(pureUnitId, true);
    }

    protected override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptionsInternal()
    {
        // Computed once and captured by the callback, so the possible rewards refer to the same
        // power that the HUD shows.
        var power = EnemyPower;
        return new() { enemyPower = power, AreEnemiesHeroes = true, heroReleaseEvent = GetHeroReleaseEventData(() => Arena.GetPossibleRewards(power)) };
    }

    // The course of the battle

    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false) => CreateBuilder().GetPvpLevelConfig(
        "PvpBattle", encounter.boardId ?? "", encounter.spawnPointsSet, _opponentLineup, _opponentMachineOfWarLineup, (unitId, isExtraEnemyUnit) => GetUnitModel(unitId, !isExtraEnemyUnit),
        Player.resourceProgression.GetResourceAmount(ResourceType.machinesOfWarAmmo), GetEnvironmentAbilities(), null, null, opponentUnitIdPostFix: PVP_UNIT_POST_FIX);

    protected override void SendLoadBattleGameEventInternal(Action<IStartBattleResult> onFinish) =>
        Arena.LoadPvpBattle(encounter.encounterId, encounter.opponentRating, encounter.opponentPosition, onFinish);

    protected override void SendStartBattleGameEvent(List<string> unitIds, int lineupIndex, string? machineOfWarUnitId) => Arena.StartPvpBattle(Battle!, unitIds, machineOfWarUnitId);

    // The end of the battle

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        // An ordinary defeat still has its XP calculated; only a surrender doesn't.
        var results = Describe(battle, calculateXp: playerEndReason != BattleEndReason.Surrender);
        var (season, isWon, enemyPower) = (Arena.GetCurrentSeason(), playerEndReason == BattleEndReason.PlayerWon, EnemyPower);
        // Sets the enemy's power against the summed power of the units and machines that the
        // player used. Their ids lose the level first, as the power is looked up by the bare id.
        var difficulty = Units.GetDifficultyIndexForPower(enemyPower, battle.Statistics.GetLineupWithUnitsAndMachinesOfPlayer().Sum(id => Units.GetPowerForUnit(UnitNamingConventions.GetUnitIdWithoutLevel(id))));
        // Filled before the result is reported, so that OldPosition is the place held before this
        // battle. Without a season, IsSeasonStillRunning becomes false, because null == false is
        // false. RatingChange takes the full loss for anything but a victory.
        BattleEndScreen.PvpBattleEndResult end = new()
        {
            PlayerName = encounter.opponentName, Avatar = encounter.opponentProgressionData.avatar, LeagueVisualId = season?.GetLeagueVisualId(), OldPosition = season?.GetCurrentPosition(),
            IsSeasonStillRunning = season?.DidSeasonToggleYet(encounter.pvpSeason) == false, RatingChange = isWon ? encounter.ratingGain : encounter.GetRatingLoss(useReducedRatingLoss: false),
        };
        Task<FetchResult<FinishPvpLocationResponseDto>> answer;
        // A victory yields the loot at once, together with the pending answer of the server. In
        // the other branch LootResult stays unset.
        if (isWon) (end.LootResult, answer) = Arena.CompletePvpBattle(results.End, encounter.encounterId, difficulty, enemyPower);
        // Every end except a victory counts as a defeat.
        else answer = Arena.FailPvpBattle(results.End, encounter.encounterId, difficulty, isSurrender: playerEndReason == BattleEndReason.Surrender);
        // The task is stored without being awaited, so a slow answer doesn't hold up the end
        // screen.
        end.NewPosition = GetNewPosition(answer);
        results.ShowXpAfter(Units);
        return () => BattleMenus.ShowPvpBattleEnd(isWon, results.Units, end, battle.View.EndBattleAndGoToMeta, results.Modifiers);
    }

    /// <summary>The new place; cancelled if the server doesn't tell it.</summary>
    private static async Task<int> GetNewPosition(Task<FetchResult<FinishPvpLocationResponseDto>> answer)
    {
        var result = await answer;
        // An error, missing data and an answer without a pvp part are treated alike. An async
        // method that throws OperationCanceledException ends as cancelled, not as faulted, so
        // whoever awaits NewPosition must expect a cancellation.
        return !result.HasError() && result.Data?.pvp is { } pvp ? pvp.newPosition : throw new OperationCanceledException();
    }
}
