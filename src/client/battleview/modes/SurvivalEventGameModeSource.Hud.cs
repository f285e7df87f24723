/*
 * Keeps the display of waves, score and reinforcements in step with a survival battle, and
 * collects data about waves and heroes. BeginTracking starts each battle with fresh data and has
 * to run before SetupHud, which reads the waves and their query. Afterwards the handlers pass
 * events on to the hud and add tracking entries. Two clocks are in use: _state may be ahead, while
 * Turn and the units marked as dead follow what the player sees. Points are counted straight from
 * the battle's stream by PointsListener, apart from their display.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed partial class BattleMenus
{
    public IMenu<SurvivalBattleIngameHud> survivalBattleIngameHud => field ??= new Menu<SurvivalBattleIngameHud>(hud => hud.Init(menus));
}

// The display of the waves and the score, and the data that is stored about them
public sealed partial class SurvivalEventGameModeSource
{
    private List<SurvivalWaveTrackingData> _waveTrackingData = [];
    private List<SurvivalHeroTrackingData> _heroTrackingData = [];
    private SurvivalScoreUIBreakdown _scoreUIBreakdown = new();
    private List<WaveConfigDto> _waves = [];
    /// <summary>
    /// SkippedTurns as it was at the last spawn. The difference to the current value tells whether
    /// the next wave was called early.
    /// </summary>
    private int _skippedTurns;

    private IMenu<SurvivalBattleIngameHud> HudMenu => BattleMenus.survivalBattleIngameHud;
    private SurvivalBattleIngameHud Hud => HudMenu.Get()!;

    /// <summary>The turn that the player sees. The battle may already be in the next one while the view is still showing a death.</summary>
    private int Turn => _visualBattleQuery.AmountOfTurnsStartedByCurrentPlayer;

    /// <summary>The number of turns by which the player has called waves early; null without an enemy.</summary>
    private int? SkippedTurns => _state.GetPlayer(PlayerType.AI)?.GetComponent<PlayerComponent>().SpawnPerTurnSkip;

    private void BeginTracking(KalnRunner runner)
    {
        _waves = battleData.BattleSetConfig.waves.ConvertAll(wave => new WaveConfigDto { round = wave.round, enemies = new() { [""] = wave.army ?? [] } });
        // Reads _state and _waves, so both have to be set before.
        _wavesBattleQuery = new(_state, _waves, runner.BattleQuery);
        (_waveTrackingData, _heroTrackingData, _scoreUIBreakdown, _skippedTurns) = ([], [], new(), 0);
        // The listener keeps the breakdown it is given, so the new one must be in place before it
        // subscribes; otherwise points would go to the former battle's.
        runner.Subscribe(new PointsListener(_state, _scoreUIBreakdown, Services.Logger));
    }

    // The mode's display

    public float CoveredShare => SurvivalBattleIngameHud.CoveredShareWithRewards;
    public float HeightInWide => SurvivalBattleIngameHud.HeightWithRewards;

    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        _stateMachineActions = stateMachineActions;
        Dictionary<int, List<string>> powerUps = [];
        // Waves without a reward get no entry. If two waves share a round, the later reward
        // replaces the earlier one.
        foreach (var wave in battleData.BattleSetConfig.waves)
            if (wave.armyAfterCompletion != null) powerUps[wave.round] = wave.armyAfterCompletion;
        var (shields, shieldPct, _) = _visualBattleQuery.GetReinforcementShield();
        Hud.Init(battleData.LastHighScore, battleData.MaxScore, Config.pctOfMaxScoreToShowIfNoHighScore, OnNextWavePressed, _visualBattleQuery, Player.FeatureUnlocker, stateMachineActions);
        Hud.Show(
            _waves.ConvertAll(wave => wave.round), GetTurnRarities(battleData.BattleSetConfig.waves, Config.startRarity), powerUps, shields, shieldPct,
            (_, wave) => _stateMachineActions.SpotlightUnits(_wavesBattleQuery.GetUnitsInWaveNotMarkedAsDeadYet(wave)), ExplainWave,
            () => ViewCommandExecutor.ShowSurvivalBattleInfoPopup(Turn, battleData, _wavesBattleQuery, _battleStatisticQuery.GetHumanPlayerScore()));
        Hud.UpdateCurrentScore(0);
        BattleMenus.kalnGameHud.Get()!.SetupGameModeHud(this);
    }

    /// <summary>The rarity of the player's units in each turn. A higher one for a cleared wave counts from the turn of the next wave on.</summary>
    internal static List<Rarity> GetTurnRarities(List<BattleSetWaveConfigDto> waves, Rarity rarity)
    {
        // Index 0 is turn 1. With waves in rounds 1, 3 and 5, a start at rarity A and an upgrade
        // to B for the first wave, the result is A, A, B, B, B. The waves must be in ascending
        // order of their rounds; the list ends with the last one, whose own upgrade has no effect.
        List<Rarity> turns = [];
        BattleSetWaveConfigDto? previous = null;
        foreach (var wave in waves)
        {
            while (turns.Count < wave.round - 1) turns.Add(rarity);
            // Comes after the gap was filled, so the turns between two waves keep the old rarity.
            if (previous?.rarityUpgradeOnCompletion is { } upgrade) rarity = upgrade;
            turns.Add(rarity);
            previous = wave;
        }
        return turns;
    }

    public override void CloseHud()
    {
        HudMenu.Hide();
        BattleMenus.kalnGameHud.Try(hud => hud.SetupGameModeHud(null));
    }

    public void MakeRoom(bool isNeeded) => HudMenu.Try(hud => hud.MakeRoom(isNeeded));

    /// <summary>Explains a wave. Its round isn't named, because waves that are called early also move all later ones.</summary>
    private void ExplainWave(SceneObject anchor, int wave) => Services.Menus!.TooltipManager.ShowWaveInfo(
        anchor, ArrowPosition.Up,
        WavesBattleQuery.GetUiWaveState(battleData.BattleSetConfig, Units, _wavesBattleQuery.GetWavesBattleState().Waves)[wave] with { CurrentRound = Turn + (SkippedTurns ?? 0) });

    private void OnNextWavePressed()
    {
        _stateMachineActions.SkipToNextWave();
        RefreshSkippedTurns();
    }

    private void RefreshSkippedTurns()
    {
        // Without an enemy player the hud keeps its last number.
        if (SkippedTurns is { } turns) Hud.UpdateSkippedTurns(turns);
    }

    // New waves and units

    public void HandleStartTurn(bool isHuman, int turns) => Hud.HandleStartTurn(isHuman, turns, _state, BattleMenus);

    public void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback)
    {
        RefreshSkippedTurns();
        var skipped = SkippedTurns ?? 0;
        // If the last spawn saw 1 skipped turn and there are 2 now, the player called this wave;
        // with an equal number it came by itself. The stored number may therefore be renewed only
        // after this entry.
        _waveTrackingData.Add(new(
            _wavesBattleQuery.GetLastSpawnedWaveIndex() ?? 0, Turn, _skippedTurns < skipped ? SurvivalWaveTrackingDataActionType.ManualSpawn : SurvivalWaveTrackingDataActionType.AutoSpawn));
        _skippedTurns = skipped;
        // The continuation goes to the hud, which decides when the spawning goes on.
        Hud.HandleStartSpawning(continueCallback);
    }

    public void HandleDeadUnit(EntityId unitId)
    {
        // Every dead unit outside the enemy team is treated as the player's; Track then leaves out
        // summons.
        if (_wavesBattleQuery.GetTeamIdOfDeadUnit(unitId) != TeamId.Team2_DefaultEnemy)
        {
            Track(unitId, SurvivalHeroTrackingDataActionType.Defeated);
            return;
        }
        // Enemies that belong to no wave neither complete one nor reach the hud.
        if (_wavesBattleQuery.GetWaveIndexOfUnit(unitId) is not { } wave) return;
        // Has to come before the check below, which would otherwise miss the unit that completes
        // the wave.
        _wavesBattleQuery.AddDeadUnit(unitId);
        if (_wavesBattleQuery.AreAllRequiredUnitsOfWaveVisuallyDead(wave)) _waveTrackingData.Add(new(wave, Turn, SurvivalWaveTrackingDataActionType.Defeated));
        Hud.HandleDeadUnit(unitId, _wavesBattleQuery, _waves);
    }

    public void HandleOnUnitAdded(EntityId entityId, bool drafted)
    {
        if (_state.GetPlayer(TeamId.Team1_Default) is { } player && _state.Get(entityId)?.GetCurrentPlayerId(_state) == player.GetComponent<PlayerComponent>().PlayerId)
            Track(entityId, SurvivalHeroTrackingDataActionType.Deployed);
    }

    private void Track(EntityId entityId, SurvivalHeroTrackingDataActionType action)
    {
        // The summon test uses the full id; only the stored one is without its level. Units that
        // the state no longer knows are left out.
        if (_state.Get(entityId)?.GetUnitId() is { } id && !Units.IsSummon(id)) _heroTrackingData.Add(new(UnitNamingConventions.GetUnitIdWithoutLevel(id), Turn, action));
    }

    // The score

    public void HandleScoreChanged(PlayerId playerId, int totalScore, int addedScore, ScoreEventType scoreEventType, EntityId? source, int? waveIndex, int addedSecondaryScore)
    {
        if (_state.GetPlayer(PlayerType.Human)?.GetComponent<PlayerComponent>().PlayerId != playerId) return;
        // Both kinds of points are shown as one sum, so 30 and 5 appear as 35. They are only
        // scheduled here, and HandleOnAbilityVisualsFinished flushes them.
        HudMenu.Try(hud => hud.ScheduleScoreEvent(scoreEventType, addedScore + addedSecondaryScore, source));
    }

    public void HandleOnAbilityVisualsFinished(bool isRootGroup)
    {
        // Groups within another one also report their end; only the outermost releases the points.
        if (isRootGroup) HudMenu.Try(hud => hud.FlushCache());
    }

    public void HandleOnReinforcementPointsChanged(int amount) => Hud.ShowReinforcementPoints(amount);

    public void HandleOnReinforcementShieldsChanged()
    {
        var (shields, shieldPct, _) = _visualBattleQuery.GetReinforcementShield();
        Hud.ShowReinforcementShields(shields, shieldPct);
    }

    /// <summary>Counts points when the battle gives them, not when they are shown. So the score is complete even if the player surrenders during an attack.</summary>
    private sealed class PointsListener(IMatchState state, SurvivalScoreUIBreakdown scores, IKalnLogger logger) : IStreamListener
    {
        public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) { }
        public void FinishGroup() { }

        public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
        {
            if (actionType != StepType.AddScore) return;
            var type = (ScoreEventType)tags[TagKey.Score_Event_Type];
            // A missing index becomes null and not 0, because 0 is the first wave. The unit is
            // optional as well, but the type and both amounts must be present, or the lookup
            // throws.
            int? wave = tags.TryGetValue(TagKey.Score_Wave_Index, out var index) ? index : null;
            var unitId = tags.TryGetValue(TagKey.Score_UnitSource, out var unit) ? state.Get((EntityId)unit)?.GetUnitId() : null;
            // Add returns false for a type it can't place, and the warning is then the only sign
            // of it here.
            if (!scores.Add(type, wave, unitId, tags[TagKey.Score_Points_Added], tags[TagKey.Score_Points_Added_Secondary]))
                logger.Log($"Unhandled score event type: {type}", LogTopic.Survival, LogLevel.Warning);
        }
    }
}
