/*
 * Runs a battle in which a certain hero has to take part, and turns its result into a score. The
 * hero's ID and the usable units are determined when the source is created; they feed the proposed
 * line-up, the check before the start and the loading of the battle. HandleStartMatch opens the
 * battle and records the health of the units, which Finish later compares with what is left.
 * Finish computes stars, speed, objectives and health, reports victory or defeat to the event's
 * progression, and returns the action that shows the end screen.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed partial class BattleMenus
{
    /// <summary>
    /// Kept after the first access, so SetupHud and CloseHud work on the same menu.
    /// </summary>
    public IMenu<LinearHeroEventHud> linearHeroEventHud => field ??= new Menu<LinearHeroEventHud>(hud =>
    {
        hud.Init(menus);
        hud.Init(menus.viewCommandExecutor, null, menus.FlyoutManager);
    });
}

/// <summary>A battle in the event of a hero. The hero has to take part and is lent to players who don't own him. The score depends on stars, speed, objectives and health.</summary>
public sealed class LinearHeroEventGameModeSource(GameModeServices services, ILinearHeroEventEncounterModel encounter) : APlayerGameModeSource(services), IGameModeHud
{
    /// <summary>
    /// Created once for the first encounter; moving to another one replaces only _encounter.
    /// Besides listing the usable units it gathers what dying units yield, which Finish passes on
    /// as the battle's state.
    /// </summary>
    private readonly ObjectivesBattleQuery _battleQuery =
        new(services.Player.LinearHeroEventProgression.GetAllUnitsUsableInEncounter(encounter.GetEncounterId()), services.Player.LootProgression, services.Player.UnitProgression);
    /// <summary>
    /// The ID under which the hero takes part, which depends on whether the player has him
    /// unlocked. It is read once, so it stays the same as long as this source exists.
    /// </summary>
    private readonly string? _eventHeroId = services.Player.LinearHeroEventProgression.GetEventHeroIdDependingOnIfUnitIsUnlocked(encounter.GetEncounterId());
    private ILinearHeroEventEncounterModel _encounter = encounter;
    private IMatchState _state = null!;
    private IBattleStatisticQuery _battleStatisticQuery = null!;
    private IStateMachineActions _stateMachineActions = null!;
    /// <summary>
    /// Empty until HandleStartMatch fills it. With no entries the average health at the end is 0.
    /// </summary>
    private OrderedDictionary<string, int> _mainUnitsHealthAtBeginningOfBattle = [];

    private ILinearHeroEventProgression Progression => Player.LinearHeroEventProgression;
    private IMenu<LinearHeroEventHud> HudMenu => BattleMenus.linearHeroEventHud;
    private LinearHeroEventEncounterId Id => _encounter.GetEncounterId();
    public override int? GetTurnsNeededForLightningVictory() => _encounter.GetTurnsForLightningVictory();

    public override string Name => "LinearHeroEvent";
    protected override LiveEventId? VisibleEvent => Progression.GetCurrentLiveEventId();
    public override GameMode BattleGameMode => GameMode.LinearHeroEvent;
    public override GameModeOptions Options
    {
        get
        {
            var options = OptionsOfPaidTurns;
            options.FindReplayBugs = false;
            return options;
        }
    }

    public override bool IsRetryFromPauseMenuEnabled => false;
    public override string? GetBoardId() => _encounter.GetBoardId();
    public override int GetSpawnPointSetIndex() => _encounter.GetSpawnPointSetIndex();
    public override ReplayMetaData GetReplayMetaData() => new() { Mode = BattleGameMode, Data = $"encounterId: {Id}" };
    /// <summary>
    /// The returned result may hold no encounter; then the current one stays.
    /// </summary>
    public override void NextBattle() => _encounter = Progression.GetNextEncounter(_encounter).Value ?? _encounter;
    public override void PreviousBattle() => _encounter = Progression.GetPreviousEncounter(_encounter).Value ?? _encounter;
    public override bool HasLightningVictory => GetTurnsNeededForLightningVictory() != null;
    /// <summary>
    /// With 4 turns needed, 2 are left in turn 3, counting that turn, and 0 in turn 5, which is too
    /// late. Without a limit the result is null, which IsInTime treats as not in time.
    /// </summary>
    public override int? GetRemainingTurnsForLightningVictory(int currentTurn) => ALightingVictory.CountRemaining(GetTurnsNeededForLightningVictory(), currentTurn);

    // The units

    public override int AmountOfUnlockedUnits => _battleQuery.PlayerUnlockedHeroes.Count;
    public override List<string> GetUnlockedUnits() => [.. _battleQuery.PlayerUnlockedHeroes.Keys];
    /// <summary>
    /// The event's units take precedence, so a usable hero is found here even if the player doesn't
    /// own him. Other IDs, such as those of enemies, go to the general lookup. The two flags have
    /// no influence.
    /// </summary>
    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false) =>
        _battleQuery.PlayerUnlockedHeroes.TryGetValue(unitId!, out var hero) ? hero : Units.GetUnitOfAnyKind(unitId!, true);

    /// <summary>Proposes the last line-up if all its units are still allowed and the event's hero is among them. Otherwise it proposes him with the strongest units.</summary>
    public override string[] GetBattleLineup(int lineupIndex)
    {
        var heroes = _battleQuery.PlayerUnlockedHeroes;
        // The ID that a borrowed hero has in a saved line-up, without his level; null if the
        // encounter lends nobody.
        var lent = _encounter.GetHeroAsNpcId() is { } id ? UnitNamingConventions.GetUnitIdWithoutLevel(id) : null;
        // Together with the lent ID this decides about the exchange below: a saved entry for the
        // borrowed hero becomes _eventHeroId if the player owns him and the old ID is no longer
        // usable. Without it, the whole saved line-up would be rejected.
        var isOwned = heroes.ContainsKey(_encounter.GetHeroId() ?? "");
        // A hero who was borrowed at that time may belong to the player now.
        string[] lineup = [.. (Units.GetBattleLineup($"{UnitsDto.LINEAR_HEAR_EVENT_LINEUP_KEY}{lineupIndex}") ?? []).Select(unit => isOwned && unit == lent && !heroes.ContainsKey(unit) ? _eventHeroId : unit)!];
        // A single unit that isn't allowed discards the saved line-up as a whole. The replacement
        // uses lineupIndex as its size: with 5 it has the hero first and then the 4 strongest
        // others, or fewer if there aren't enough.
        return lineup.Contains(_eventHeroId) && Array.TrueForAll(lineup, heroes.ContainsKey) ? lineup
            : [_eventHeroId!, .. heroes.Where(it => it.Key != _eventHeroId).OrderByDescending(it => it.Value.GetPower()).Take(lineupIndex - 1).Select(it => it.Key)];
    }

    public override bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch? reasonNotToStartMatch)
    {
        // Null means that the match may start. The return value is derived from this, so the two
        // can't contradict each other.
        reasonNotToStartMatch = units.Contains(_eventHeroId!) ? null : new() { linearHeroEvent = new() { HeroIdNeeded = _eventHeroId } };
        return reasonNotToStartMatch != null;
    }

    public override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions()
    {
        // Missing lists count as empty. The hero is appended to the allowed units in case he isn't
        // among them, and Distinct removes him if he was: A, B and the hero H give A, B, H either
        // way. Objectives are shown as not completed. The enemies' power is summed per entry, so
        // two enemies with the same ID count twice.
        var restrictions = Progression.GetDeploymentRestrictions(Id);
        return new()
        {
            linearHeroEvent = new()
            {
                HeroId = _eventHeroId, MaxRarity = _encounter.GetTierRarity(), UnitsOfWrongFaction = [.. restrictions.IneligibleUnitIds ?? []],
                AllowedUnitIds = [.. (restrictions.EligibleUnitIds ?? []).Append(restrictions.EventHeroId).Where(id => !string.IsNullOrEmpty(id)).Distinct()!],
                BattleObjectives = [.. (_encounter.GetBattleObjectives() ?? []).Select(it => new GameModeSpecificUnitDeploymentHudOptions.BattleObjectiveInfo(it, false))],
            },
            enemyPower = (_encounter.GetEnemyIds() ?? []).Where(id => !string.IsNullOrEmpty(id)).Sum(id => Units.GetPowerForNpcUnit(id)), isOnlineOnly = Progression.LoadBattleIsOnlineOnly(),
        };
    }

    // The course of the battle

    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false) => CreateBuilder().GetLinearHeroEventConfig(
        Id, GetBoardId()!, GetSpawnPointSetIndex(), GetUnlockedUnits(), [.. _encounter.GetEnemyIds() ?? []], id => GetUnitModel(id, false), GetEnvironmentAbilities(), null);

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery, KalnMainView mainView)
    {
        base.Init(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
        (_state, _battleStatisticQuery) = (state, battleStatisticQuery);
        // The query needs the match before SetupHud reads its state and before dying units are
        // added.
        _battleQuery.InitBattle(state);
        ObjectivesBattleQuery.Restrain(runner, _encounter.GetBattleObjectives() ?? []);
    }

    public override void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart)
    {
        // Has to come first: it places the units and returns the IDs that StartLocation needs. The
        // machine of war is ignored.
        var (lineupIndex, unitIds, _) = continueMatchStart();
        Battle = Progression.StartLocation(Id, lineupIndex, unitIds, LeaveIfRefused());
        // Read only after the units were placed, because they are the basis for the share of
        // health at the end. Reading it later in the battle would make damage taken until then
        // invisible to the score.
        _mainUnitsHealthAtBeginningOfBattle = _battleStatisticQuery.GetMainUnitsHealth();
    }

    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        // HandleDyingUnit needs this to find the place of a unit on the board.
        _stateMachineActions = stateMachineActions;
        BattleMenus.kalnGameHud.Get()!.SetupGameModeHud(this);
        HudMenu.Get()!.Show(_battleQuery.GetBattleState());
    }

    public override void CloseHud()
    {
        HudMenu.Hide();
        BattleMenus.kalnGameHud.Try(hud => hud.SetupGameModeHud(null));
    }

    public void HandleDyingUnit(EntityId unitId)
    {
        // A unit that the match doesn't know isn't added to the query at all. A known one is added
        // even if it yields nothing; then there is just nothing to show.
        if (_state.Get(unitId) is not { } unit || _battleQuery.AddDyingUnit(unit) is not { Count: > 0 } rewards) return;
        // Calculated once, so all rewards of a unit start from the same point on the screen.
        var at = MainView.GameCamera.MainCamera!.WorldToScreen(_stateMachineActions.WorldPositionOfEntity(unit));
        foreach (var reward in rewards) HudMenu.Get()!.ShowFlyingRewards(reward, at);
    }

    public void HandleDeadUnit(EntityId unitId) { }
    public void HandleStartTurn(bool isHuman, int turns) { }
    /// <summary>
    /// There is nothing to display first, so the spawning continues at once. Without this call it
    /// would wait for the callback.
    /// </summary>
    public void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) => continueCallback();

    public void MakeRoom(bool isNeeded) => HudMenu.Try(hud => hud.SetTemporaryVisibility(isNeeded));

    // The end of the battle

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle) =>
        playerEndReason == BattleEndReason.Surrender ? battle.View.EndBattleAndGoToMeta : Finish(battle, playerEndReason == BattleEndReason.PlayerWon);

    public override Action HandleBattleSurrender(FinishedBattle battle)
    {
        // Only a match that is running is reported as failed, and without XP. A surrender before
        // that just drops the battle. HandleFinishBattle reports nothing for a surrender, so the
        // report depends on this method.
        if (battle.State.IsMatchRunning()) Progression.FailLocation(Describe(battle, calculateXp: false).End, Id, isSurrender: true);
        Battle = null;
        return battle.View.EndBattleAndGoToMeta;
    }

    private Action Finish(FinishedBattle battle, bool isWon)
    {
        var results = Describe(battle, calculateXp: true);
        var objectives = _encounter.GetBattleObjectives();
        // A defeat gets 0 stars, and below also no objectives, no lightning victory and 0 for
        // health, whatever was achieved until then.
        var stars = isWon ? CampaignGameModeSource.GetStarsOfBattle(battle.Statistics.GetAmountOfMainUnitsDeadOfPlayer()) : 0;
        var isLightningVictory = isWon && ALightingVictory.IsInTime(GetRemainingTurnsForLightningVictory(battle.Statistics.GetTurnsStartedByPlayer()));
        var breakdown = Progression.GetLinearHeroEventScoreBreakdown(
            Id, stars, isWon ? _battleQuery.GetReachedBattleObjectives(objectives, battle.Statistics) : null, isLightningVictory,
            isWon ? CalculateAverageUnitHealthPercentagesLeftAtEndOfBattle(battle.Statistics) : 0);
        // Built before the result is reported, so that the high score in it is the one from before
        // this battle.
        LinearHeroEventBattleEndScore score = new(
            Progression.GetLinearHeroEventScoreConfig()!, [.. objectives ?? []], breakdown, _encounter.GetCurrentHighScore(), _encounter.GetMaxPossibleHighScore());
        var loot = LootResult.Empty();
        // Only a victory brings loot and a new total score. After a defeat the loot stays empty,
        // and the breakdown serves only the end screen.
        if (isWon) loot = Progression.CompleteLocation(results.End, Id, _battleQuery.GetBattleState(), stars, isLightningVictory, breakdown.TotalScore);
        else Progression.FailLocation(results.End, Id, isSurrender: false);
        Battle = null;
        // Tells the progression how a following attempt came about, matching the retry action that
        // is chosen for the end screen below.
        Progression.SetBattleSourceForNextBattle(isWon ? StartBattleSource.RetryAfterVictory : StartBattleSource.RetryAfterDefeat);
        results.ShowXpAfter(Units);
        results.ShowAsFought(_battleQuery.PlayerUnlockedHeroes.GetValueOrDefault);
        // Heroes that the player hasn't unlocked have no earlier XP of his to show, so the value
        // is reset.
        foreach (var lent in results.Units.Heroes.Where(hero => !Units.HasUnitUnlocked(hero.UnitId))) lent.XpBefore = default;
        return () => BattleMenus.ShowLinearHeroEventBattleEnd(
            results.Units.Heroes, loot, stars, isWon, isLightningVictory, GetTurnsNeededForLightningVictory(), score, battle.View.EndBattleAndGoToMeta,
            isWon ? battle.View.OnBattleRetryAfterVictory : battle.View.OnBattleRetryAfterDefeat, results.Modifiers);
    }

    /// <summary>The average from 0 to 1. Units that are no longer on the board count as dead.</summary>
    private float CalculateAverageUnitHealthPercentagesLeftAtEndOfBattle(IBattleStatisticQuery statistics)
    {
        var now = statistics.GetMainUnitsHealth();
        // Each unit has the same weight, however much health it has. If one began with 100 and has
        // 50 left, and another with 200 is gone, the result is (0.5 + 0) / 2 = 0.25.
        // DefaultIfEmpty is needed because Average throws on an empty sequence.
        return _mainUnitsHealthAtBeginningOfBattle.Select(unit => LeftOf(unit.Key, unit.Value)).DefaultIfEmpty(0).Average();

        float LeftOf(string unitId, int before)
        {
            // A starting health of 0 or less gives 0 instead of a division by zero. The cast
            // prevents an integer division, which would turn 50 of 100 into 0. The clamp keeps a
            // unit that gained health at 1: 120 of 100 counts as 1, so it can't make up for the
            // losses of others.
            if (now.TryGetValue(unitId, out var health)) return before <= 0 ? 0 : Math.Clamp((float)health / before, 0, 1);
            // The missing unit stays in the average with 0, and the warning leaves a trace of why
            // the score is lower.
            Services.Logger.Log(
                $"Finished a battle but couldn't find a unit that the battle started with. Score might be affected. UnitId: {unitId}", LogTopic.LinearHeroEvent, LogLevel.Warning);
            return 0;
        }
    }
}
