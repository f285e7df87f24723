/*
 * Supplies the rules, lineup and configuration of a battle against waves and keeps the row of
 * waves in the HUD up to date. Turns, spawns and deaths are passed to the extension methods in
 * WavesHudSteps, while WavesQuery tells which units of a wave aren't marked as dead yet. A
 * finished and a surrendered battle both end in Finish, which records the result at once and
 * returns an action for showing it. The track, tier and battle index given to the constructor
 * choose the configuration and must exist in it.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed partial class BattleMenus
{
    public IMenu<WavesProgressHud> wavesProgressHud => field ??= new Menu<WavesProgressHud>(hud => hud.Init(menus));
}

/// <summary>A battle against waves in which each dead hero is replaced by another one. There is only one attempt.</summary>
public sealed class WavesGameModeSource(GameModeServices services, int trackIndex, int tierIndex, int battleIndex) : ATrackGameModeSource(services, trackIndex, tierIndex, battleIndex)
{
    /// <summary>
    /// The number of the last enemy turn that started, 0 before the first. It keeps its value
    /// during the player's turn, so the tooltip in ExplainWave relates waves to enemy turns.
    /// </summary>
    private int _currentEnemyTurn;

    private IWavesProgression Progression => Player.WavesProgression;
    private IMenu<WavesProgressHud> HudMenu => BattleMenus.wavesProgressHud;
    private WavesProgressHud Hud => HudMenu.Get()!;
    private WaveBattleConfigDto Config => Services.GameConfig.battles.waves!.tracks[TrackIndex].tiers[TierIndex].battles[BattleIndex];
    protected override List<WaveConfigDto> Waves => Config.waves;

    public override string Name => "Waves";
    public override GameMode BattleGameMode => GameMode.Waves;
    public override GameModeOptions Options
    {
        get
        {
            var options = base.Options;
            // This agrees with Finish, which also completes the location after a surrender, with
            // the waves beaten so far.
            options.SurrenderWarning = "UI/PauseMenu_PointsStay";
            return options;
        }
    }

    public override float? DelayAfterSpawningUnitsOfTurn => 0.3f;
    public override bool CanRetryConsideringCostsAndOtherRequirements() => false;
    public override string? GetBoardId() => Config.BoardId;

    /// <summary>
    /// The lineup saved for this track is used if it has units, for example "waves2" for TrackIndex
    /// 2. If it is null or empty, lineup "5" is used instead. The heroes with enough power are
    /// passed along, strongest first.
    /// </summary>
    public override string[] GetBattleLineup(int lineupIndex) => LineupHelper.GetCampaignBattleLineupUsingRequiredUnits(
        lineupIndex, Units.GetBattleLineup($"waves{TrackIndex}") is { Length: > 0 } last ? last : Units.GetBattleLineup("5"),
        StrongestFirst(Progression.GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(TrackIndex, TierIndex)), new(), checkForUnitIdsWithSuffix: false);

    public override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions() => new()
    {
        wavesRestrictions = new()
        {
            GrandAllianceId = Progression.GetGrandAllianceId(TrackIndex), MinPowerNeeded = Progression.GetMinHeroPowerRequiredToPlayTier(TrackIndex, TierIndex),
            AllowedUnitIds = Progression.GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(TrackIndex, TierIndex),
            UnitsWithoutEnoughPower = Progression.GetUnitIdsOfHeroesWithoutEnoughPowerToPlayTier(TrackIndex, TierIndex),
            UnitsOfWrongGrandAlliance = Progression.GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(TrackIndex),
        },
        isOnlineOnly = Progression.LoadBattleIsOnlineOnly(),
    };

    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false) => CreateBuilder().GetWavesConfig(
        Config, [.. Progression.GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(TrackIndex, TierIndex)], GetEnvironmentAbilities(), null);

    protected override void StartLocation(List<string> unitIds, Action<bool> callback) => Progression.StartLocation(TrackIndex, TierIndex, BattleIndex, unitIds, Battle!, callback);

    // The display of the waves

    public override float CoveredShare => WavesProgressHud.CoveredShare;
    public override float HeightInWide => WavesProgressHud.Height;

    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        base.SetupHud(stateMachineActions);
        // The HUD is given the rounds, but its callbacks get the index of a wave. The units are
        // queried when the callback runs, so that those marked as dead by then aren't highlighted.
        Hud.Show(
            Waves.ConvertAll(wave => wave.round), (_, wave) => Actions.SpotlightUnits(WavesQuery.GetUnitsInWaveNotMarkedAsDeadYet(wave)), ExplainWave,
            () => ViewCommandExecutor.ShowDetailedWaveInfoPopup(TrackIndex, TierIndex, BattleIndex, Turn, WavesQuery));
    }

    public override void CloseHud()
    {
        HudMenu.Hide();
        base.CloseHud();
    }

    public override void Dispose()
    {
        base.Dispose();
        HudMenu.Try(hud => hud.Dispose());
    }

    public override void HandleStartTurn(bool isHuman, int turns)
    {
        if (!isHuman) _currentEnemyTurn = turns;
        Hud.HandleStartTurn(isHuman, turns, State, BattleMenus);
    }

    /// <summary>
    /// The HUD step calls continueCallback itself before it returns, so nothing here may call it
    /// again.
    /// </summary>
    public override void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) => Hud.HandleStartSpawning(continueCallback);

    public override void HandleDeadUnit(EntityId unitId)
    {
        // The base class comes first, since the HUD step needs a query that already knows about
        // this death.
        base.HandleDeadUnit(unitId);
        Hud.HandleDeadUnit(unitId, WavesQuery, Waves);
    }

    /// <summary>
    /// MakeRoom expects whether the space is needed, hence the negation.
    /// </summary>
    protected override void SetHudVisible(bool isVisible) => HudMenu.Try(hud => hud.MakeRoom(!isVisible));

    private void ExplainWave(SceneObject anchor, int wave) => Services.Menus!.TooltipManager.ShowWaveInfo(
        anchor, ArrowPosition.Up, Progression.GetUiWaveState(WavesQuery.GetWavesBattleState().Waves[wave], TrackIndex, TierIndex, BattleIndex, wave, _currentEnemyTurn));

    // The end of the battle

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle) => Finish(playerEndReason, battle);

    /// <summary>Reports a surrender. The waves that were beaten until then count.</summary>
    public override Action HandleBattleSurrender(FinishedBattle battle) =>
        battle.State.IsMatchRunning() ? Finish(BattleEndReason.Surrender, battle) : battle.View.EndBattleAndGoToMeta;

    private Action Finish(BattleEndReason reason, FinishedBattle battle)
    {
        // A cheated victory needs both a win and a cheat, so a battle lost by cheat isn't treated
        // as one.
        var waves = WavesQuery.GetFinalState(isCheatedVictory: reason == BattleEndReason.PlayerWon && battle.IsCheat);
        UpdateHeroDetailsFromWavesBattleState(waves);
        var results = Describe(battle, calculateXp: true, isAgainstWaves: true);
        // Reasons other than these two count as a retreat, for example Surrender.
        var outcome = reason switch { BattleEndReason.PlayerWon => BattleOutcome.Win, BattleEndReason.EnemyWon => BattleOutcome.Fail, _ => BattleOutcome.Retreat };
        var loot = Progression.CompleteLocation(results.End, TrackIndex, TierIndex, BattleIndex, outcome, waves);
        Battle = null;
        results.ShowXpAfter(Units);
        // The result has already been recorded when the caller gets this action, which only shows
        // the end and passes on the way out of the battle.
        return () => BattleMenus.ShowWavesBattleEnd(
            reason, Progression.GetUiWaveStates(waves.Waves, TrackIndex, TierIndex, BattleIndex), results.Units.Heroes, loot, battle.View.EndBattleAndGoToMeta, results.Modifiers);
    }
}
