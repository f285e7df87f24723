/*
 * Runs a battle whose enemies come in waves and leaves to subclasses the list of waves, the
 * request that starts a location and the visibility of the HUD. Init must come first, because it
 * fills the state, match view and wave query that the turn count and the handling of dead units
 * rely on. SetupHud stores the actions and registers this object with the game HUD, until CloseHud
 * puts null in its place. When the match starts, HandleStartMatch records the chosen lineup as a
 * new battle and passes its units to StartLocation.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A battle of a track, in which enemies come in waves: for the mode with waves and for the treasure beach.</summary>
public abstract class ATrackGameModeSource(GameModeServices services, int trackIndex, int tierIndex, int battleIndex) : APlayerGameModeSource(services), IGameModeHud
{
    protected int TrackIndex { get; set; } = trackIndex;
    protected int TierIndex { get; set; } = tierIndex;
    protected int BattleIndex { get; set; } = battleIndex;

    protected WavesBattleQuery WavesQuery { get; private set; } = null!;
    protected IMatchState State { get; private set; } = null!;
    protected IStateMachineActions Actions { get; private set; } = null!;
    private MatchView _matchView = null!;

    /// <summary>The turn that the player sees. The battle itself may be further.</summary>
    protected int Turn => _matchView.AmountOfTurnsStartedByCurrentPlayer;
    protected abstract List<WaveConfigDto> Waves { get; }
    private IMenu<KalnGameHud> BattleHud => BattleMenus.kalnGameHud;

    public override GameModeOptions Options => OptionsOfPaidTurns;

    public override bool ShouldRecordSimulationRequests => false;
    public override bool IsRetryFromPauseMenuEnabled => false;
    public override ReplayMetaData GetReplayMetaData() => new() { Mode = BattleGameMode, Data = $"tierIndex: {TierIndex}, battleIndex: {BattleIndex}" };

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery, KalnMainView mainView)
    {
        // Waves is read in this method, right after the base class is set up, so a subclass must
        // know its waves by then.
        base.Init(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
        (State, WavesQuery, _matchView) = (state, new(state, Waves, runner.BattleQuery), matchView);
    }

    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        // Stored before the HUD receives this object, so that a call back from the HUD already
        // finds the actions.
        Actions = stateMachineActions;
        BattleHud.Get()!.SetupGameModeHud(this);
    }

    public override void CloseHud() => BattleHud.Try(hud => hud.SetupGameModeHud(null));

    /// <summary>The battle is paid for when the match begins.</summary>
    public override void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart)
    {
        var (lineupIndex, unitIds, _) = continueMatchStart();
        Battle = new() { LineupIndex = lineupIndex };
        Battle.SetHeroes(unitIds, Units);
        Battle.SetBattleStartTime();
        Battle.GenerateNewBattleId();
        // Comes last, because an answer can arrive during the call and the battle must already
        // have its heroes, start time and ID.
        StartLocation(unitIds, LeaveIfRefused());
    }

    protected abstract void StartLocation(List<string> unitIds, Action<bool> callback);

    public virtual void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }

    public virtual void HandleDeadUnit(EntityId unitId)
    {
        // Only losses of the enemy team are added to the wave query; a dead unit of another team
        // changes nothing here.
        if (WavesQuery.GetTeamIdOfDeadUnit(unitId) == TeamId.Team2_DefaultEnemy) WavesQuery.AddDeadUnit(unitId);
    }

    public virtual void HandleDyingUnit(EntityId unitId) { }
    public abstract void HandleStartTurn(bool isHuman, int turns);
    public abstract void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback);

    public virtual float CoveredShare => 0;
    public abstract float HeightInWide { get; }
    public virtual string? Objective => null;
    /// <summary>
    /// The flag is inverted: a need for room hides the HUD.
    /// </summary>
    public void MakeRoom(bool isNeeded) => SetHudVisible(!isNeeded);

    protected abstract void SetHudVisible(bool isVisible);
}
