using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Battles in which the player's own heroes fight for something. Whoever derives builds the battle in <see cref="LoadBattleInternal"/>, tells the progression of the
/// mode when the match starts, and reports its end with <see cref="Describe"/>; all else has an answer here that most modes share.
/// </summary>
public abstract class APlayerGameModeSource(GameModeServices services) : APlainGameModeSource
{
    /// <summary>What each mode's end screen shows, and its progression takes.</summary>
    /// <param name="Modifiers">Of running events, active in this mode.</param>
    protected sealed record Results(
        BattleEnd End, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) Units, List<AModifier> Modifiers)
    {
        /// <summary>To be called once the progression has taken the report.</summary>
        public void ShowXpAfter(IUnitProgression units)
        {
            foreach (var hero in Units.Heroes) hero.XpAfter = units.GetXpForUnit(hero.UnitId);
        }

        /// <summary>Not as the player has them at home, where somebody who was lent may not even be.</summary>
        /// <param name="getUnit">By its id; none keeps what is shown.</param>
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

    /// <summary>None without a battle.</summary>
    protected KalnMainView MainView { get; private set; } = null!;

    /// <summary>What the progression handed out when the battle began.</summary>
    protected TempBattleData? Battle { get; set; }

    /// <summary>For the modes of live events: the one that players see at the moment.</summary>
    protected virtual LiveEventId? VisibleEvent => null;

    /// <summary>What fails from then on need not trouble anybody.</summary>
    protected bool IsBattleFinished { get; private set; }

    public override GameModeOptions Options => new() { FindReplayBugs = Player.FeatureUnlocker.IsFeatureToggleEnabled(FeatureToggle.FindReplayBugs) };

    /// <summary>For a battle of which the player sees each turn.</summary>
    protected GameModeOptions OptionsOfTurns => new()
    {
        ShowTurnChange = true, PauseGameWhenOpeningPauseMenu = true, AddInputInterceptorToRunner = true, ShowDefaultDraftSpawnpointColor = true,
        FindReplayBugs = Player.FeatureUnlocker.IsFeatureToggleEnabled(FeatureToggle.FindReplayBugs),
    };

    /// <summary>For a battle that has cost a token, however it ends.</summary>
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

    /// <summary>For modes in which machines of war fight beside the heroes.</summary>
    protected List<string> GetUnlockedUnitsAndMachines() => StrongestFirst(Units.GetUnlockedUnitsAndMachines().Select(unit => unit.Id));

    /// <summary>Free places are filled in this order.</summary>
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

    // What a battle costs stays known when the game is left in the middle.
    public override void UseMunitions(int amount) => Player.BattleReconciliationProgression.SpendMunitions(amount);
    public override void SetPlayerHp(OrderedDictionary<string, int> playerUnitHealth, OrderedDictionary<string, int> playerUnitsHpPct) =>
        Player.BattleReconciliationProgression.UpdatePlayerUnitsHealth(playerUnitHealth == null ? null : new(playerUnitHealth), new(playerUnitsHpPct));

    /// <summary>What the battle brings for the event of a new hero; none while there is no such event.</summary>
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

    /// <summary>Those that running events bring into the mode's battles.</summary>
    protected EnvironmentAbilities GetEnvironmentAbilities()
    {
        EnvironmentAbilities abilities = new();
        Player.ModifierProgression.GetActiveModifiers<Modifier_BattleEnvironmentAbility>(new Filter_GameMode(BattleGameMode)).Apply(abilities);
        return abilities;
    }

    /// <param name="calculateXp">Not after a surrender.</param>
    /// <param name="isAgainstWaves">Who is still alive had no time to teach anybody anything, and the fallen keep all that they learned.</param>
    /// <param name="bossDamageDealt">None where there is no boss whose wounds stay. The others who still stand have taught nobody anything.</param>
    /// <param name="excludePresence">Only deeds teach, since such a battle can be repeated at will.</param>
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
        // Whoever leaves before a slow server has answered still ends the battle that it was asked for.
        var told = Battle ?? new() { BattleId = (int)Player.BattleReconciliationProgression.GetOpenBattle(otherwise: 0) };
        return new(battle.ToEnd(told, calculateXp ? GameModeSourceTool.GetXpGained(results.Heroes) : []), results, modifiers);
    }

    /// <summary>Those who came for the fallen fought as well.</summary>
    protected void UpdateHeroDetailsFromWavesBattleState(WavesBattleState waves)
    {
        if (Battle?.Units is { } heroes) heroes.AddRange(waves.Heroes.Where(hero => !heroes.Exists(it => it.heroId == hero.UnitId)).Select(hero => new HeroDetailDto(hero.UnitId, Units.GetPowerForUnit(hero.UnitId))));
    }

    internal bool IsEventGone => _eventAtStart != null && !Equals(_eventAtStart, VisibleEvent);

    /// <summary>Whoever has left the game open for long may come back to a battle whose event is gone: there is nobody to tell its start or its end.</summary>
    /// <param name="wasFought">Then it has to be said that it counts for nothing.</param>
    /// <returns>Whether that is so. The player is told, and led to the menus.</returns>
    public bool LeaveIfEventIsGone(bool wasFought = false)
    {
        if (!IsEventGone) return false;
        Player.BattleReconciliationProgression.ClearReconciliationData();
        StartBattleErrorPopup.ShowErrorPopup(ViewCommandExecutor, MainView, wasFought ? EventIsOverAfterBattle : Pieces.TermOf(KalnLocalization.LegendaryEvent.EventIsOver));
        return true;
    }

    /// <summary>For the answer to a start, which may come when the player has given up and begun again.</summary>
    protected Action<bool> LeaveIfRefused()
    {
        var attempt = _attempts;
        return isAllowed =>
        {
            if (!isAllowed && attempt == _attempts) HandleStartBattleGameEventErrorAndGoToMeta();
        };
    }

    /// <summary>For a battle that the server does not let begin.</summary>
    protected void HandleStartBattleGameEventErrorAndGoToMeta()
    {
        if (IsBattleFinished) return;
        Player.BattleReconciliationProgression.ClearReconciliationData();
        StartBattleErrorPopup.ShowErrorPopup(ViewCommandExecutor, MainView);
    }
}
