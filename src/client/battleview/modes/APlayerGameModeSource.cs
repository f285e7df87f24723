using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// A battle in which the player's own heroes fight for rewards. Subclasses build the battle in <see cref="LoadBattleInternal"/>, tell the mode's progression when the match starts, and report its end with <see cref="Describe"/>. The other members have defaults that suit most modes.
/// </summary>
public abstract class APlayerGameModeSource(GameModeServices services) : APlainGameModeSource
{
    /// <summary>The results for the end screen and the mode's progression.</summary>
    /// <param name="Modifiers">The modifiers of running events that are active in this mode.</param>
    protected sealed record Results(
        BattleEnd End, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) Units, List<AModifier> Modifiers)
    {
        /// <summary>Updates the heroes' experience. It has to be called after the progression has processed the report.</summary>
        public void ShowXpAfter(IUnitProgression units)
        {
            foreach (var hero in Units.Heroes) hero.XpAfter = units.GetXpForUnit(hero.UnitId);
        }

        /// <summary>Shows the heroes as they fought. The player's own version may differ, and he may not own a borrowed hero at all.</summary>
        /// <param name="getUnit">Finds a unit by its ID. Null keeps the shown one.</param>
        public void ShowAsFought(Func<string, IUnitModel?> getUnit)
        {
            foreach (var unit in Units.Heroes.Append(Units.MachineOfWar))
                if (unit != null && getUnit(unit.UnitId) is { } fought) unit.UnitModel = fought;
        }
    }

    protected const string EventIsOverAfterBattle = "UI/LegendaryEvent_Tooltip_Play_After_Event";

    private LiveEventId? _eventAtStart;
    private int _attempts;

    protected GameModeServices Services => services;
    protected UserProgression Player => services.Player;
    protected IUnitProgression Units => services.Player.UnitProgression;
    protected IViewCommandExecutor ViewCommandExecutor => services.Commands;
    protected BattleMenus BattleMenus => services.Menus!.BattleMenus;

    /// <summary>The view of the battle; null without one.</summary>
    protected KalnMainView MainView { get; private set; } = null!;

    /// <summary>The data that the progression has created at the start of the battle.</summary>
    protected TempBattleData? Battle { get; set; }

    /// <summary>For modes of live events: the event that players see at the moment.</summary>
    protected virtual LiveEventId? VisibleEvent => null;

    /// <summary>Whether the battle is over. Later errors need not be reported to the player.</summary>
    protected bool IsBattleFinished { get; private set; }

    public override GameModeOptions Options => new() { FindReplayBugs = Player.FeatureUnlocker.IsFeatureToggleEnabled(FeatureToggle.FindReplayBugs) };

    /// <summary>The options for a battle whose turns are all shown to the player.</summary>
    protected GameModeOptions OptionsOfTurns => new()
    {
        ShowTurnChange = true, PauseGameWhenOpeningPauseMenu = true, AddInputInterceptorToRunner = true, ShowDefaultDraftSpawnpointColor = true,
        FindReplayBugs = Player.FeatureUnlocker.IsFeatureToggleEnabled(FeatureToggle.FindReplayBugs),
    };

    /// <summary>The options for a battle that costs a token, however it ends.</summary>
    protected GameModeOptions OptionsOfPaidTurns
    {
        get
        {
            var options = OptionsOfTurns;
            options.SurrenderWarning = "UI/PauseMenu_TokenIsSpent";
            return options;
        }
    }

    public override bool ShouldRecordSimulationRequests => true;
    public override bool PausesWhenEnteringBackground => true;
    public override bool HasUnlockedMachinesOfWar => Player.FeatureUnlocker.HasUnlockedMachinesOfWar();
    public override bool ShouldShowUnitDeployment => true;
    public override int AmountOfUnlockedUnits => Units.AmountOfUnlockedUnits();
    public override int MinUnitsNeededToStartBattle => services.GameConfig.globalValues.minUnitsNeededForBattle;
    public override int MaxUnitsPossibleToStartBattle => services.GameConfig.globalValues.maxUnitsPossibleForBattle;
    public override List<string> GetUnlockedUnits() => StrongestFirst(Units.GetUnlockedUnits().Select(unit => unit.Id));

    /// <summary>The available units in modes with machines of war.</summary>
    protected List<string> GetUnlockedUnitsAndMachines() => StrongestFirst(Units.GetUnlockedUnitsAndMachines().Select(unit => unit.Id));

    /// <summary>Sorts units by power. Free places are filled in this order.</summary>
    protected List<string> StrongestFirst(IEnumerable<string> unitIds) => [.. unitIds.OrderByDescending(Units.GetPowerForUnit)];

    public override IUnitModel? GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false) => Units.GetUnitOfAnyKind(unitId!, true);

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView) => (MainView, _eventAtStart) = (mainView, _eventAtStart ?? VisibleEvent);
    public override void Dispose() => MainView = null!;
    public override void SetBattleStateToFinished() => IsBattleFinished = true;

    public override BattleConfiguration? LoadBattle(bool isRestart = false)
    {
        BeginAttempt();
        return LoadBattleInternal(isRestart);
    }

    private protected void BeginAttempt() => (IsBattleFinished, _attempts) = (false, _attempts + 1);

    /// <inheritdoc cref="IGameModeSource.LoadBattle"/>
    protected abstract BattleConfiguration? LoadBattleInternal(bool isRestart = false);

    // Saves the ammunition that the battle has cost, in case the game is closed before its end.
    public override void UseMunitions(int amount) => Player.BattleReconciliationProgression.SpendMunitions(amount);
    public override void SetPlayerHp(OrderedDictionary<string, int> playerUnitHealth, OrderedDictionary<string, int> playerUnitsHpPct) =>
        Player.BattleReconciliationProgression.UpdatePlayerUnitsHealth(playerUnitHealth == null ? null : new(playerUnitHealth), new(playerUnitsHpPct));

    /// <summary>The data about the event of a new hero; null without such an event.</summary>
    protected GameModeSpecificUnitDeploymentHudOptions.HeroReleaseEvent? GetHeroReleaseEventData(Func<List<PossibleReward>> getPossibleRewards)
    {
        var releases = Player.HeroReleaseEventProgression;
        return !releases.GetActiveLiveEventComponent(out _) ? null : new()
        {
            FactionId = releases.GetFactionId(), UnitModel = releases.GetUnlockableUnit(),
            PossibleReward = getPossibleRewards().Find(reward => reward.AdditionalLootSourceData is HeroReleaseEventAdditionalLootSourceData),
        };
    }

    protected BattleConfigBuilder CreateBuilder() =>
        new(Units, new(services.GameConfig, services.Universe), services.Logger, services.Universe.GetBoard);

    /// <summary>The abilities that running events add to the mode's battles.</summary>
    protected EnvironmentAbilities GetEnvironmentAbilities()
    {
        EnvironmentAbilities abilities = new();
        Player.ModifierProgression.GetActiveModifiers<Modifier_BattleEnvironmentAbility>(new Filter_GameMode(BattleGameMode)).Apply(abilities);
        return abilities;
    }

    /// <param name="calculateXp">False after a surrender.</param>
    /// <param name="isAgainstWaves">Whether there are several waves. Then enemies that are still alive give no experience, and dead heroes keep all of theirs.</param>
    /// <param name="bossDamageDealt">The damage to a boss that keeps its wounds; null without one. Other enemies that are still alive give no experience.</param>
    /// <param name="excludePresence">Whether heroes get experience only for their actions, because the battle can be repeated at will.</param>
    protected Results Describe(FinishedBattle battle, bool calculateXp, bool isAgainstWaves = false, int? bossDamageDealt = null, bool excludePresence = false)
    {
        var modifiers = Player.ModifierProgression.GetActiveModifiers(new Filter_GameMode(BattleGameMode)) ?? [];
        battle.Statistics.PutPlayerAndEnemyUnits(
            out var heroes, out var enemies, out var machine, out var enemyMachine, playerUnitsIncludeNonHeroes: false, enemyUnitsIncludeNonHeroes: true);
        var boss = bossDamageDealt == null ? null : enemies.Find(enemy => enemy.IsBoss());
        if (isAgainstWaves || bossDamageDealt != null) enemies.RemoveAll(enemy => enemy.IsAlive(battle.State));
        var results = GameModeSourceTool.GetUnitsResults(
            battle.State, services.Logger, heroes, enemies, machine, enemyMachine, Units, modifiers, calculateXp, isAgainstWaves ? 100 : 50, boss, bossDamageDealt,
            new() { excludePresence = excludePresence });
        ListPool<IEntity>.Release(heroes);
        ListPool<IEntity>.Release(enemies);
        RunningBattle.Fallen = results.Heroes.Where(hero => hero.IsDead).Select(hero => UnitConfigId.CreateFromString(hero.UnitId).PureId).ToHashSet();
        // If the player leaves before the server has answered, the open battle still has to be ended.
        var told = Battle ?? new() { BattleId = (int)Player.BattleReconciliationProgression.GetOpenBattle(otherwise: 0) };
        return new(battle.ToEnd(told, calculateXp ? GameModeSourceTool.GetXpGained(results.Heroes) : []), results, modifiers);
    }

    /// <summary>Adds the heroes that replaced dead ones, because they have fought as well.</summary>
    protected void UpdateHeroDetailsFromWavesBattleState(WavesBattleState waves)
    {
        if (Battle?.Units is { } heroes) heroes.AddRange(waves.Heroes.Where(hero => !heroes.Exists(it => it.heroId == hero.UnitId)).Select(hero => new HeroDetailDto(hero.UnitId, Units.GetPowerForUnit(hero.UnitId))));
    }

    internal bool IsEventGone => _eventAtStart != null && !Equals(_eventAtStart, VisibleEvent);

    /// <summary>Leaves the battle if its event has ended, for instance because the game was left open for long. Then neither the start nor the end of the battle can be reported.</summary>
    /// <param name="wasFought">Whether the battle was already fought, so that the player is told that it doesn't count.</param>
    /// <returns>Whether the event has ended. The player is told and taken to the menus.</returns>
    public bool LeaveIfEventIsGone(bool wasFought = false)
    {
        if (!IsEventGone) return false;
        Player.BattleReconciliationProgression.ClearReconciliationData();
        StartBattleErrorPopup.ShowErrorPopup(ViewCommandExecutor, MainView, wasFought ? EventIsOverAfterBattle : Pieces.TermOf(KalnLocalization.LegendaryEvent.EventIsOver));
        return true;
    }

    /// <summary>Returns a handler for the server's answer to a start. It ignores an answer that comes after the player has left and started again.</summary>
    protected Action<bool> LeaveIfRefused()
    {
        var attempt = _attempts;
        return isAllowed =>
        {
            if (!isAllowed && attempt == _attempts) HandleStartBattleGameEventErrorAndGoToMeta();
        };
    }

    /// <summary>Handles an error or a refusal at the start of the battle.</summary>
    protected void HandleStartBattleGameEventErrorAndGoToMeta()
    {
        if (IsBattleFinished) return;
        Player.BattleReconciliationProgression.ClearReconciliationData();
        StartBattleErrorPopup.ShowErrorPopup(ViewCommandExecutor, MainView);
    }
}
