/*
 * Runs a battle against waves in which damage to the enemies adds up, over several attempts, to
 * the destruction of a chest. Init fetches the chest and creates the loot query, so it has to run
 * before SetupHud, which resets the display state and shows the first wave. During the battle,
 * callbacks for turns, health and deaths update the HUD, while loot gathers in the query.
 * HandleFinishBattle then either aborts a surrendered battle or reports damage, loot and outcome
 * to the progression. Damage is counted in two ways, from the match state and from the health
 * already shown to the player.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed partial class BattleMenus
{
    /// <summary>
    /// The first access creates the menu and keeps it in the backing field, so later accesses
    /// return the same one.
    /// </summary>
    public IMenu<TreasureBeachHud> treasureBeachHud => field ??= new Menu<TreasureBeachHud>(hud =>
    {
        hud.Init(menus);
        hud.Init(menus.viewCommandExecutor, null, menus.FlyoutManager);
    });
}

/// <summary>A battle at the treasure beach. The chest has to be damaged as much as possible within a few rounds, and the damage stays for later attempts.</summary>
public sealed class TreasureBeachGameModeSource(GameModeServices services, int trackIndex, int tierIndex, int battleIndex)
    : ATrackGameModeSource(services, trackIndex, tierIndex, battleIndex)
{
    private TreasureBeachBattleQuery _query = null!;
    private ITreasureBeachBattleModel _chest = null!;
    /// <summary>
    /// Null until Init has run; Objective and IsChestWon check this before they count damage.
    /// </summary>
    private IBattleStatisticQuery? _statistics;
    private BattleConfiguration _battle = null!;
    /// <summary>
    /// The wave on display, compared by ShowNextWave. Null means either that none was shown yet or
    /// that the end was told, so _isEndTold is kept beside it.
    /// </summary>
    private ITreasureBeachWaveModel? _lastWave;
    private IKalnGameViews _gameViews = null!;
    private bool _isChestAnnounced, _isEndTold;
    /// <summary>
    /// Health last passed to HandleUnitHealthChanged. A unit without an entry counts as unhurt.
    /// </summary>
    private readonly Dictionary<EntityId, int> _seenHealth = [];

    private ITreasureBeachProgression Progression => Player.TreasureBeachProgression;
    private IMenu<TreasureBeachHud> HudMenu => BattleMenus.treasureBeachHud;
    private TreasureBeachHud Hud => HudMenu.Get()!;
    /// <summary>
    /// Looked up with the current indexes on each access, so it follows GoTo to another encounter.
    /// </summary>
    private TreasureBeachBattleConfigDto Config => Progression.GetBattleConfig(TrackIndex, TierIndex, BattleIndex)!;
    protected override List<WaveConfigDto> Waves => Config.waves ?? [];

    public override string Name => "TreasureBeach";
    public override GameMode BattleGameMode => GameMode.TreasureBeach;
    public override GameModeOptions Options
    {
        get
        {
            var options = base.Options;
            options.ShouldLoadTreasureBeachWave = true;
            // The damage counts only if the battle is played to its end.
            (options.HasPrize, options.SurrenderWarning) = IsChestWon ? (true, "UI/PauseMenu_ChestStays") : (false, "UI/PauseMenu_DamageIsLost");
            return options;
        }
    }

    public override float? DelayAfterSpawningUnitsOfTurn => 0;
    public override float CoveredShare => TreasureBeachHud.CoveredShare;
    public override float HeightInWide => TreasureBeachHud.Height;
    public override bool IsSurrenderTreatedAsDefeat => true;
    public override StoppableSound? GetGameModeSpecificMusic() => SoundPlayer.Instance?.soundSetup.treasureBeachMusic;
    public override string? GetBoardId() => Config.BoardId;
    public override int GetSpawnPointSetIndex() => Config.SpawnPointsSet;
    public override bool CanRetryConsideringCostsAndOtherRequirements() => Progression.GetBattleTokenProgression().CanSpendDefaultAmount();
    public override List<string> GetUnlockedUnits() => StrongestFirst(Progression.GetUnitIdsOfHeroesAllowedToPlayTier(TrackIndex));
    /// <summary>
    /// The key holds the track but neither tier nor battle, so all battles of a track share their
    /// lineups: track 2 with lineup 0 gives "tb2_0".
    /// </summary>
    public override string[] GetBattleLineup(int lineupIndex) => Units.GetBattleLineup($"tb{TrackIndex}_{lineupIndex}");
    public override void NextBattle() => GoTo(Progression.GetNextEncounter(TrackIndex, TierIndex, BattleIndex));
    public override void PreviousBattle() => GoTo(Progression.GetPreviousEncounter(TrackIndex, TierIndex, BattleIndex));
    public override void SetupGameViews(IKalnGameViews gameViews) => _gameViews = gameViews;

    /// <summary>
    /// The tutorial is checked and marked only if there is an id. Without a tutorial service the
    /// comparison with false fails, and the result is empty.
    /// </summary>
    public override string TryTriggerStartTutorial() =>
        Progression.GetBattleTutorialId() is { Length: > 0 } tutorial && Services.Tutorials?.CheckAndSetIfTutorialWasShown(tutorial) == false ? tutorial : "";

    public override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions() => new()
    {
        TreasureBeachRestrictions = new()
        {
            GrandAllianceId = Progression.GetGrandAllianceId(TrackIndex), AllowedUnitIds = Progression.GetUnitIdsOfHeroesAllowedToPlayTier(TrackIndex),
            UnitsOfWrongGrandAlliance = Progression.GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(TrackIndex),
        },
        isOnlineOnly = Progression.LoadBattleIsOnlineOnly(),
    };

    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false) => _battle = CreateBuilder().GetTreasureBeachConfig(Config, GetEnvironmentAbilities(), null);
    protected override void StartLocation(List<string> unitIds, Action<bool> callback) => Progression.StartLocation(TrackIndex, unitIds, Battle!, callback);

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery, KalnMainView mainView)
    {
        base.Init(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
        (_chest, _statistics) = (Progression.GetBattle(TrackIndex, TierIndex, BattleIndex), battleStatisticQuery);
        // Each Init starts a new query and with it an empty loot state; _chest must be set first,
        // as it supplies the waves.
        _query = new(_chest, state, Player.LootProgression, Units, Services.Logger);
    }

    // The display

    /// <summary>The remaining health of the chest after this battle and earlier ones, as on all pages about the chest.</summary>
    public override string? Objective => _statistics == null ? null
        : GetDamage(isSeen: true) is var damage && damage >= _chest.Health ? HudTexts.Get("UI/TreasureBeach_HUD_ObjectiveReached")
        : HudTexts.Get("UI/TreasureBeach_HUD_Objective", ("LEFT", Numbers.Write(_chest.Health - damage)), ("NEEDED", Numbers.Write(_chest.Health)));

    /// <summary>Whether the chest is already destroyed. False after the battle was reported.</summary>
    private bool IsChestWon => Battle != null && _statistics != null && GetDamage() >= _chest.Health;

    public override void HandleUnitHealthChanged(EntityId unitId, int remainingHp)
    {
        // Stored before the checks, so that the seen damage below includes this change.
        _seenHealth[unitId] = remainingHp;
        // The match state and the shown health must both have reached the goal, otherwise the
        // message would come before the player sees the decisive hit. After the report IsChestWon
        // is false, so nothing is announced.
        if (_isChestAnnounced || !IsChestWon || GetDamage(isSeen: true) < _chest.Health) return;
        _isChestAnnounced = true;
        BattleMenus.kalnGameHud.Try(hud => hud.ShowPrize("UI/TreasureBeach_HUD_ObjectiveReached"));
    }

    /// <param name="isSeen">Whether only the damage that was shown to the player counts. The battle is ahead of the view.</param>
    private int GetDamage(bool isSeen = false)
    {
        _statistics!.PutPlayerAndEnemyUnits(out var own, out var enemies, out _, out _, playerUnitsIncludeNonHeroes: false, enemyUnitsIncludeNonHeroes: true);
        // Earlier damage plus the health lost by all listed enemies. With 300 dealt before, an
        // enemy of 100 seen at 40, one of 100 seen at -10 and one not yet reported, the seen
        // damage is 300 + 60 + 100 + 0 = 460. Clamping keeps overkill from counting.
        var damage = _chest.DamageDealt + Math.Max(0, enemies.Sum(enemy => enemy.GetComponent<HealthComponent>() is var health && !isSeen ? health.InitialValue - health.CappedRemainingValue
            : health.InitialValue - Math.Clamp(_seenHealth.GetValueOrDefault(enemy.Id, health.InitialValue), 0, health.InitialValue)));
        // The lists go back to the pool once the sum is taken and must not be used after this.
        ListPool<IEntity>.Release(own);
        ListPool<IEntity>.Release(enemies);
        return damage;
    }

    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        base.SetupHud(stateMachineActions);
        (_lastWave, _isEndTold, _isChestAnnounced) = (null, false, false);
        // State from an earlier run would count as already seen damage, and a remembered wave
        // would keep ShowNextWave from showing it again.
        _seenHealth.Clear();
        Hud.Show(Waves.Count, _query.GetTreasureBeachBattleState());
        ShowNextWave();
    }

    public override void CloseHud()
    {
        HudMenu.Hide();
        base.CloseHud();
    }

    public override void HandleStartTurn(bool isHuman, int turns)
    {
        var ended = State.GetMatchTurn().GetAmountOfTurnsEndedByPlayer(State.GetPlayer(TeamId.Team1_Default)!.Id);
        // With a limit of 6 rounds and 5 ended, 1 is left and the human turn is the last. Without
        // a limit the value is -1, which never matches the last turn.
        var left = _battle.Victory.VictoryConditions.TryGetValue(VictoryConditionType.MainPlayerRoundLimitation, out var rounds) ? (int)rounds - ended : -1;
        Hud.UpdateRemainingRounds(left);
        ShowNextWave(isLastTurn: isHuman && left == 1);
    }

    public override void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback)
    {
        SoundPlayer.Instance?.OnTreasureBeachNewWave();
        _gameViews.ShowTreasureBeachWave(group, continueCallback);
    }

    public override void HandleDyingUnit(EntityId unitId)
    {
        if (State.Get(unitId) is not { } unit) return;
        // This call rolls the loot and also stores it for the final report, so it must run once
        // per death, even if nothing is displayed.
        var rewards = _query.AddDyingUnit(unit);
        if (rewards.Count == 0) return;
        var at = MainView.GameCamera.MainCamera.WorldToScreen(Actions.WorldPositionOfEntity(unit));
        foreach (var reward in rewards) Hud.ShowFlyingRewards(reward, at);
    }

    protected override void SetHudVisible(bool isVisible) => HudMenu.Try(hud => hud.SetTemporaryVisibility(!isVisible));

    /// <param name="isLastTurn">Whether this is the last turn. Then no next wave is shown.</param>
    private void ShowNextWave(bool isLastTurn = false)
    {
        var next = isLastTurn ? null : _query.GetNextWave();
        // Skips what is already on display. For waves A and B, A is shown once however often this
        // is called, then B, and the notice that no more are coming appears once.
        if (next == null ? _isEndTold : next == _lastWave) return;
        (_lastWave, _isEndTold) = (next, next == null);
        if (next != null) Hud.ShowNextWave(next);
        else Hud.ShowNoMoreWavesComing();
    }

    private void GoTo(NullableRef<ITreasureBeachBattleModel> encounter)
    {
        // Without such an encounter the indexes stay, and so does the selected battle.
        if (encounter.Value is { } battle) (TrackIndex, TierIndex, BattleIndex) = (battle.TrackIndex, battle.TierIndex, battle.Index);
    }

    // The end of the battle

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        // If the chest is destroyed, leaving the battle is no surrender.
        if (playerEndReason == BattleEndReason.Surrender && _chest.DamageDealt + battle.Enemies.Sum(enemy => enemy.startHP - enemy.remainingHP) < _chest.Health)
        {
            // With 1000 health and 700 dealt earlier, a surrender after 200 more ends here without
            // a report; after 300 more it is reported below.
            Player.BattleReconciliationProgression.AbortCurrentBattle();
            return battle.View.EndBattleAndGoToMeta;
        }
        var results = Describe(battle, calculateXp: true, isAgainstWaves: true);
        // Only EnemyWon is a failure. Running out of rounds counts as a win and is marked
        // separately.
        var end = Progression.CompleteLocation(
            results.End, TrackIndex, playerEndReason == BattleEndReason.EnemyWon ? BattleOutcome.Fail : BattleOutcome.Win, _query.GetTreasureBeachBattleState(),
            WavesQuery.GetFinalState(isCheatedVictory: false), maxTurnsReached: playerEndReason == BattleEndReason.OutOfRounds, _query.GetLootBreadcrumbs());
        // Cleared after the report, which makes IsChestWon false from here on.
        Battle = null;
        results.ShowXpAfter(Units);
        // The report is already made at this point; the returned action just shows the end screen.
        return () => BattleMenus.ShowTreasureBachBattleEnd(end, results.Units.Heroes, battle.View.EndBattleAndGoToMeta, battle.View.OnBattleRetryAfterVictory, results.Modifiers);
    }
}
