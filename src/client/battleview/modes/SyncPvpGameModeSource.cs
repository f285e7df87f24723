using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A live match against another player. Both devices run the same battle, but only the match service can end it, whatever happens on a device.</summary>
/// <param name="isSandbox">Whether the match is outside of an event and has no rewards.</param>
/// <param name="liveEvent">Null outside of an event.</param>
public sealed class SyncPvpGameModeSource(
    ISynchronousNetwork syncPvpNetwork, SyncPvpConfiguration syncPvpConfig, ISyncPvpProgression syncPvpProgression, IUnitProgression unitProgression,
    IModifierProgression modifierProgression, IBattleReconciliationProgression battleReconciliationProgression, GameConfigDto gameConfig, KalnUniverse universe, IKalnLogger logger,
    IViewCommandExecutor viewCommandExecutor, Behaviour routineStarter, MenuSystems menuSystems, bool isSandbox, LiveEventProgressionData? liveEvent, ITimeSource timeSource,
    ILogUploadManager logUploadManager, IFeatureUnlocker featureUnlocker) : APlainGameModeSource, IGameModeSource, IGameModeHud, KalnLoggerErrorListener
{
    /// <inheritdoc cref="SyncPvpBattle.SYNC_PVP_UNIT_POST_FIX"/>
    public const string SYNC_PVP_UNIT_POST_FIX = SyncPvpBattle.SYNC_PVP_UNIT_POST_FIX;
    private const int DeathMultiplier = 50;

    /// <summary>The longest time in seconds that a player who has surrendered waits for the service.</summary>
    private const float LongestAnswer = 5;

    private readonly SyncPvpBattle _battle = new(syncPvpConfig, unitProgression);
    private SynchronousRunner _syncPvpRunner = null!;
    private IVisualBattleQuery _visualBattleQuery = null!;
    private IBattleStatisticQuery _battleStatisticQuery = null!;
    private KalnMainView? _mainView;
    private IKalnGameViews? _gameViews;
    private IStateMachineActions? _stateMachineActions;
    private TempBattleData _tempBattleData = new();
    private Routine _runnerRoutine = null!;
    private IMatchState _state = null!;
    private List<PlayerId> _turnOrder = [];
    private float? _givenUpAt;
    private BattleEndReason? _knownEnd;
    private GameEndedReason? _endedReason;
    private int _currentVictoryPointAmount, _currentOpponentVictoryPointAmount;
    private bool _hasPaid, _isEndUnheard;

    private LiveEventId? LiveEventId => liveEvent?.liveEventId;

    /// <summary>Whether the result matters and a server remembers it, so that this game never decides it by itself.</summary>
    private bool IsDecidedByServer => liveEvent != null && syncPvpNetwork.RemembersEnds;
    public SyncPvpRuleSet Rules => syncPvpConfig.RuleSet;

    public override GameModeOptions Options { get; } = new()
    {
        UseSyncPvpEnemyTurnInputState = true, PauseGameWhenOpeningPauseMenu = false, ShowSyncPvpPauseGameMenu = true, NeverDimOrLockDisplay = true,
        ShowDefaultDraftSpawnpointColor = false, IsAmmunitionLimited = true,
        // Other matches cost nothing and don't change a ranking.
        SurrenderWarning = syncPvpConfig.MatchType switch
        {
            SyncPvpMatchType.Ranked => "UI/PauseMenu_MatchPointsAreLost", SyncPvpMatchType.Redemption => "UI/PauseMenu_StarsAreNotWonBack", _ => null!,
        },
        // If the system closes the game, what the player has reached by then counts.
        IsSurrenderPunished = liveEvent != null && syncPvpNetwork.RemembersEnds,
    };
    public override string Name => "SyncPVP";
    public override GameMode BattleGameMode => GameMode.SyncPVP;
    public override int? CustomSeed => syncPvpConfig.Seed;
    public override bool ShouldRecordSimulationRequests => true;
    /// <summary>Matches outside of events have machines, too. The opponent may have one even if this player has none.</summary>
    public override bool SupportsMachinesOfWar => syncPvpConfig.SupportsMachinesOfWar;
    public override bool HasUnlockedMachinesOfWar => featureUnlocker.HasUnlockedMachinesOfWar();
    /// <summary>The computer doesn't play before both devices are ready, nor between two turns.</summary>
    public override bool PreventAIControl(PlayerId playerId) => _syncPvpRunner?.IsTurnUnderWay != true;
    public override bool PreventHumanControl(PlayerId playerId) => playerId == syncPvpConfig.Enemy.PlayerId;
    public override bool IsPlayerIndexFriend(PlayerId playerId, TeamId teamIndex) => playerId == syncPvpConfig.Me.PlayerId;
    public override BattleEndReason? KnownEnd => _knownEnd;
    public override bool IsRetryFromPauseMenuEnabled => false;
    public override bool IsSurrenderTreatedAsDefeat => true;
    public override bool CanRetryConsideringCostsAndOtherRequirements() => false;
    public override int MinUnitsNeededToStartBattle => gameConfig.globalValues.minUnitsNeededForBattle;
    public override int MaxUnitsPossibleToStartBattle => gameConfig.globalValues.maxUnitsPossibleForBattle;
    public override string GetBoardId() => syncPvpConfig.BoardId;
    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false) => _battle.GetUnitModel(unitId!);
    public override void UseMunitions(int amount) => battleReconciliationProgression.SpendMunitions(amount);
    /// <summary>If the game is ended by force, a server still decides the match, and what the player has reached by then counts.</summary>
    public override void SetPlayerHp(OrderedDictionary<string, int> playerUnitHealth, OrderedDictionary<string, int> playerUnitsHpPct) =>
        battleReconciliationProgression.UpdatePlayerUnitsHealth(
            playerUnitHealth == null ? null : new(playerUnitHealth), new(playerUnitsHpPct),
            IsDecidedByServer ? GameModeSourceTool.GetXpGained(GetResults(_battleStatisticQuery, _state, GetModifiers(), calculateXp: true).Heroes) : null, GetPoints(syncPvpConfig.Me.PlayerId));
    public override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions() =>
        new() { isOnlineOnly = false, supportsMachinesOfWar = SupportsMachinesOfWar && HasUnlockedMachinesOfWar };

    public ISynchronousRunner GetSynchronousRunner() => _syncPvpRunner;
    public int GetBattleId() => _tempBattleData.BattleId;

    /// <summary>On both devices the player's own side has the same colour.</summary>
    public TeamWithPlayerIndex GetTeamToShowSpawnpointFor(TeamWithPlayerIndex teamWithPlayerIndex) => teamWithPlayerIndex switch
    {
        TeamWithPlayerIndex.Team1Player1 when !syncPvpConfig.DeviceOperatorIsPlayer1 => TeamWithPlayerIndex.Team2Player1,
        TeamWithPlayerIndex.Team2Player1 when !syncPvpConfig.DeviceOperatorIsPlayer1 => TeamWithPlayerIndex.Team1Player1,
        _ => teamWithPlayerIndex,
    };

    // The start of the match

    public override void HandleLoadBattle() => _tempBattleData = syncPvpProgression.LoadSyncPvpBattle();

    /// <summary>The rules of an event apply only to its own matches, on both devices.</summary>
    public override BattleConfiguration LoadBattle(bool isRestart = false) => _battle.Create(
        liveEvent == null ? SyncPvpProgression.CreateForOneMatch(unitProgression, gameConfig, logger) : syncPvpProgression,
        new(unitProgression, new(gameConfig, universe.GetTileConfigurations()), logger, universe.GetBoard));

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView)
    {
        (_visualBattleQuery, _battleStatisticQuery, _mainView, _state, _turnOrder) = (visualBattleQuery, battleStatisticQuery, mainView, state, runner.BattleQuery.GetPlayerTurnOrder());
        _syncPvpRunner = new(syncPvpProgression, logger, liveEvent, logUploadManager);
        _syncPvpRunner.Init(syncPvpNetwork, runner, syncPvpConfig);
        _syncPvpRunner.OnGameEnded += OnGameEnded;
        _syncPvpRunner.OnEndUnheard += LeaveWithoutEnd;
        _syncPvpRunner.OnConnectionChanged += OnConnectionChanged;
        _runnerRoutine = routineStarter.Run(UpdateRunner());
    }

    public override void SetupGameViews(IKalnGameViews gameViews) => _gameViews = gameViews;

    public override void HandleShowBattle()
    {
        _visualBattleQuery.SetBattleObscured();
        var (me, enemy) = (syncPvpConfig.Me, syncPvpConfig.Enemy);
        viewCommandExecutor.AnimateShowSyncPvpOpeningSequence(
            me.Name, me.CreateAvatarData(), enemy.Name, enemy.CreateAvatarData(), syncPvpConfig.DeviceOperatorIsStarting, syncPvpConfig.MatchType, syncPvpConfig.RuleSet, syncPvpConfig.RarityCap,
            () =>
            {
                _visualBattleQuery.ResetBattleObscured();
                _gameViews?.Hud?.ForceShowTurnChangedPopup(syncPvpConfig.DeviceOperatorIsStarting);
            },
            syncPvpConfig.SupportsMachinesOfWar, syncPvpConfig.IsFactionWar);
    }

    public float HeightInWide => SyncPvpBattleHud.HeightInWide;
    /// <summary>At the far end there may be a machine, which can also be the player's own.</summary>
    public float CoveredShare => SupportsMachinesOfWar ? 0.06f : 0;

    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        _stateMachineActions = stateMachineActions;
        var (me, enemy) = (syncPvpConfig.Me, syncPvpConfig.Enemy);
        if (menuSystems.BattleMenus.SyncPvpBattleHud.Get() is { } display)
        {
            // Only matches on a server have an ID that can be found there. Players see it so that they can name it in a request for help. The other details are for developers.
            var hasServer = !string.IsNullOrEmpty(syncPvpConfig.Config);
            var isTraced = hasServer && Globals.Get()?.settings?.CheatMode == true;
            display.Setup(_syncPvpRunner, stateMachineActions);
            display.Show(
                me.Name, new(me.Avatar, me.AvatarFrameId), enemy.Name, new(enemy.Avatar, enemy.AvatarFrameId), syncPvpConfig.TimeBankMillis, syncPvpConfig.TurnMillis, syncPvpConfig.RuleSet,
                hasServer ? syncPvpConfig.MatchId : null, isTraced ? syncPvpConfig.Config : null, isTraced ? syncPvpConfig.BattleHash : null);
            display.UpdateConnectivity(syncPvpNetwork.IsConnected());
        }
        // The mode's own display has a button for the settings.
        if (menuSystems.BattleMenus.kalnGameHud.Get() is not { } hud) return;
        hud.SetupGameModeHud(this);
        hud.SetPermanentSettingsButtonVisibilityNew(false);
        hud.SetSettingsButtonVisibility(false);
    }

    /// <summary>Starts the match on both devices at once. The server tells later whether the start counts.</summary>
    public override void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart)
    {
        // A match that was called off before its beginning costs nothing.
        if (_endedReason == GameEndedReason.Aborted) return;
        var me = syncPvpConfig.Me;
        _hasPaid = true;
        syncPvpProgression.StartSyncPvpBattle(
            _tempBattleData, me.Units, me.MachineOfWarUnit, syncPvpConfig.MatchId, syncPvpConfig.MatchType, LiveEventId, hasError =>
            {
                if (!hasError) viewCommandExecutor.SyncPvpGameStartCompleted();
                // When a late refusal arrives, the match may be over or left already.
                else if (_endedReason == null && _mainView != null) AbortGame(reimburse: false);
            }, IsDecidedByServer ? syncPvpConfig.Enemy.Name ?? "" : null);
        continueMatchStart();
    }

    public override void HandleStartGame()
    {
        if (syncPvpConfig.RuleSet != SyncPvpRuleSet.Draft) return;
        _stateMachineActions?.ShowSpawnPoints(TeamWithPlayerIndex.Team1Player1, onlyUnused: true, SpawnpointVisibility.Subdued);
        _stateMachineActions?.ShowSpawnPoints(TeamWithPlayerIndex.Team2Player1, onlyUnused: true, SpawnpointVisibility.Subdued);
    }

    private IEnumerator UpdateRunner()
    {
        while (true)
        {
            _syncPvpRunner.Update();
            EndIfUnheard();
            yield return null;
        }
    }

    private void OnConnectionChanged(bool isConnected) => menuSystems.BattleMenus.SyncPvpBattleHud.Try(display => display.UpdateConnectivity(isConnected));

    // The end of the match

    public override bool TryCaptureSurrender()
    {
        // The match may have ended while the player was confirming his surrender.
        if (_endedReason != null || _isEndUnheard) return true;
        _givenUpAt ??= Clock.RealNow;
        _syncPvpRunner.TrySurrender();
        return true;
    }

    /// <summary>Lets a player leave if the service doesn't answer his surrender in time.</summary>
    private void EndIfUnheard()
    {
        if (_givenUpAt is not { } since || syncPvpNetwork.IsConnected() && Clock.RealNow - since <= LongestAnswer) return;
        if (IsDecidedByServer) LeaveWithoutEnd();
        else OnGameEnded(hasWon: false, GameEndedReason.Surrender);
    }

    /// <summary>Leaves the match, whose result comes as soon as the server answers again. Where nothing can be won or lost, it is called off.</summary>
    private void LeaveWithoutEnd()
    {
        if (_endedReason != null || _isEndUnheard) return;
        if (!IsDecidedByServer)
        {
            OnGameEnded(hasWon: false, GameEndedReason.Aborted);
            return;
        }
        var reason = _givenUpAt == null ? BattleEndReason.EveryoneLost : BattleEndReason.Surrender;
        _isEndUnheard = true;
        Uncover();
        Finish(reason);
    }

    public override bool TryCaptureNormalFinish(BattleEndReason playerEndReason)
    {
        var match = _syncPvpRunner.GetMetadata();
        _syncPvpRunner.TryFinish(playerEndReason switch
        {
            BattleEndReason.PlayerWon => match.PlayerUserId,
            BattleEndReason.EveryoneLost => null,
            _ => match.EnemyUserId,
        });
        return true;
    }

    private void OnGameEnded(bool hasWon, GameEndedReason reason)
    {
        // The match may have ended without the service, whose answer comes late then.
        if (_endedReason != null || _isEndUnheard) return;
        Close(reason);
        var result = hasWon ? BattleEndReason.PlayerWon : reason is GameEndedReason.Surrender or GameEndedReason.OutOfSync ? BattleEndReason.Surrender : BattleEndReason.EnemyWon;
        if (reason != GameEndedReason.Aborted) _knownEnd = result;
        switch (reason)
        {
            case GameEndedReason.Default:
                menuSystems.BattleMenus.SyncPvpMatchOverSequence.Get()?.Show();
                routineStarter.Run(FinishLater(result));
                break;
            case GameEndedReason.Disconnect:
                Tell(hasWon ? "UI/SyncPvp_StatusMessage_EnemyConnectionLost" : "UI/SyncPvp_StatusMessage_ConnectionLost", result);
                break;
            case GameEndedReason.Surrender when hasWon:
                Tell("UI/SyncPvp_StatusMessage_EnemySurrendered", result);
                break;
            case GameEndedReason.Surrender or GameEndedReason.OutOfSync:
                Finish(result);
                break;
            case GameEndedReason.Aborted:
                AbortGame(reimburse: true);
                break;
        }
    }

    /// <summary>Closes everything that would cover the message about the end. A surrender is no longer possible.</summary>
    private void Close(GameEndedReason reason)
    {
        _endedReason = reason;
        Uncover();
    }

    /// <summary>Closes the pause menu, and the page with both players if the match has ended before its beginning.</summary>
    private void Uncover()
    {
        _givenUpAt = null;
        menuSystems.BattleMenus.kalnGameHud.Try(hud => hud.ClosePauseMenu());
        viewCommandExecutor.CancelSyncPvpOpeningSequence();
        _visualBattleQuery.ResetBattleObscured();
    }

    private int GetPoints(PlayerId id) => _state.GetPlayers().Select(player => player.GetPlayerComponent()!).FirstOrDefault(player => player.PlayerId == id)?.GetTotalVictoryPoints() ?? 0;

    private IEnumerator FinishLater(BattleEndReason result)
    {
        yield return new WaitSeconds(syncPvpProgression.DelayBeforeShowingBattleEndScreen());
        Finish(result);
    }

    private void Tell(string term, BattleEndReason result) => menuSystems.messagePopup.Get()?.Show(
        HudTexts.Get(term), okCallback: () => Finish(result), titleText: HudTexts.Get("UI/SyncPvp_StatusMessage_MatchFinished"), blocking: true);

    /// <summary>Finishes the battle, unless it was left meanwhile.</summary>
    private void Finish(BattleEndReason result) => _mainView?.ProcessFinishBattle(result, isCheat: false);

    private void AbortGame(bool reimburse)
    {
        Close(GameEndedReason.Aborted);
        if (reimburse && _hasPaid) syncPvpProgression.ReimbursePlayCost(LiveEventId, syncPvpConfig.MatchId, syncPvpConfig.MatchType, GetBattleId());
        // The match doesn't count, even if the player closes the game while the message is open.
        battleReconciliationProgression.ClearReconciliationData();
        _mainView?.CountForNobody();
        _syncPvpRunner.Finish();
        TellAndLeave(
            reimburse ? "UI/SyncPvp_StatusMessage_CalledOff" : Pieces.TermOf(KalnLocalization.SyncPvp.SyncPvp_Error_FailedToStartGame),
            reimburse && _hasPaid && syncPvpConfig.MatchType is SyncPvpMatchType.Ranked or SyncPvpMatchType.Redemption ? "UI/SyncPvp_StatusMessage_Reimbursed" : null);
    }

    private void TellAndLeave(string term, string? more = null)
    {
        viewCommandExecutor.ShowGenericMessagePopup(
            text1Localize: text => text.Show(term),
            text2Localize: more == null ? null : text => text.Show(more),
            button1Config: new() { TextLocalize = KalnLocalization.Ui.Button_OK, ButtonColor = ButtonColor.Turquoise, OnButtonTapped = () => _mainView?.EndBattleAndGoToMeta() },
            showCloseButtons: false);
    }

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        var isEventStillRunning = liveEvent?.HasActiveTimeLeft(timeSource) == true;
        _syncPvpRunner.Finish();
        // The points come from the battle itself, because the view may be behind it and the rewards depend on them.
        (_currentVictoryPointAmount, _currentOpponentVictoryPointAmount) = (GetPoints(syncPvpConfig.Me.PlayerId), GetPoints(syncPvpConfig.Enemy.PlayerId));
        var modifiers = GetModifiers();
        var results = GetResults(battle.Statistics, battle.State, modifiers, calculateXp: !isSandbox && playerEndReason != BattleEndReason.Surrender);
        var unitsXp = GameModeSourceTool.GetXpGained(results.Heroes);
        var end = battle.ToEnd(_tempBattleData, unitsXp);

        // The player may also have given up by closing the game.
        if (IsDecidedByServer && _endedReason == null && !battle.IsCheat)
        {
            syncPvpProgression.LeaveUndecided(end, syncPvpConfig.MatchId, _currentVictoryPointAmount);
            return () => TellAndLeave("UI/SyncPvp_StatusMessage_Undecided");
        }

        var didWin = playerEndReason == BattleEndReason.PlayerWon;
        var response = didWin
            ? syncPvpProgression.CompleteSyncPvpBattle(end with { LootMultiplier = 0 }, syncPvpConfig.MatchId, LiveEventId, syncPvpConfig.MatchType)
            : syncPvpProgression.FailSyncPvpBattle(
                end, syncPvpConfig.MatchId, LiveEventId, syncPvpConfig.MatchType, _currentVictoryPointAmount, playerEndReason == BattleEndReason.Surrender);
        foreach (var result in results.Heroes) result.XpAfter = unitProgression.GetXpForUnit(result.UnitId);

        BattleEndScreen.PvpBattleEndResult opponent = new() { PlayerName = syncPvpConfig.Enemy.Name, Avatar = syncPvpConfig.Enemy.CreateAvatarData() };
        return () =>
        {
            HideHud();
            if (isSandbox)
            {
                // The match may have had other heroes than the player's own, or better ones.
                foreach (var result in results.Heroes) result.UnitModel = syncPvpConfig.Me.Units.Find(unit => unit.Id == result.UnitId) ?? result.UnitModel;
                menuSystems.BattleMenus.SyncPvpBattleEndScreen.Get()?.Show(didWin, results, opponent, battle.View.EndBattleAndGoToMeta);
            }
            else
            {
                menuSystems.BattleMenus.SyncPvpEventBattleEndScreen.Get()?.Show(
                    didWin, isEventStillRunning, results, opponent, GetLeaderboardUpdate(liveEvent == null ? null : response), syncPvpConfig.MatchType, syncPvpConfig.RuleSet,
                    // Another match needs a new opponent, who is searched on the event's page.
                    battle.View.EndBattleAndGoToMeta, onRetry: null, modifiers);
            }
            ASyncPvpBattleEndScreen? screen = isSandbox ? menuSystems.BattleMenus.SyncPvpBattleEndScreen.Get() : menuSystems.BattleMenus.SyncPvpEventBattleEndScreen.Get();
            // If the devices no longer agreed on the battle, neither player is shown as having left.
            screen?.ShowScore(_endedReason == GameEndedReason.OutOfSync ? BattleEndReason.OutOfRounds : playerEndReason, _currentVictoryPointAmount, _currentOpponentVictoryPointAmount);
        };
    }

    private List<AModifier> GetModifiers() => modifierProgression.GetActiveModifiers(new Filter_GameMode(GameMode.SyncPVP)) ?? [];

    private (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) GetResults(IBattleStatisticQuery statistics, IMatchState state, List<AModifier> modifiers, bool calculateXp)
    {
        statistics.PutPlayerAndEnemyUnits(
            out var playerUnits, out var enemyUnits, out var playerMachine, out var enemyMachine, playerUnitsIncludeNonHeroes: false, enemyUnitsIncludeNonHeroes: true);
        var results = GameModeSourceTool.GetUnitsResults(
            state, logger, playerUnits, enemyUnits, playerMachine, enemyMachine, unitProgression, modifiers, calculateXp,
            DeathMultiplier, additionalXpSettings: new() { excludePresence = syncPvpConfig.MatchType is SyncPvpMatchType.None or SyncPvpMatchType.Unranked });
        ListPool<IEntity>.Release(playerUnits);
        ListPool<IEntity>.Release(enemyUnits);
        return results;
    }

    /// <summary>Cancelled if there is no update.</summary>
    private static async Task<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto> GetLeaderboardUpdate(
        Task<FetchResult<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>>? response)
    {
        var result = response == null ? default : await response;
        return result.HasError() || result.Data == null ? throw new TaskCanceledException() : result.Data;
    }

    public override HandleBattleExceptionResult HandleBattleException(Exception e)
    {
        SaveErrorReplay(e.ToString());
        logger.Log($"Battle Exception: {e}", LogTopic.BattleLogic, LogLevel.Error);
        return HandleBattleExceptionResult.Handled;
    }

    public void HandleKalnLoggerError(KalnCrashReportError error) => SaveErrorReplay(error.ToString());

    private void SaveErrorReplay(string error)
    {
        if (_mainView?.GetRecordedReplay() is { } replay) ReplayFiles.SaveAutoBattleReplay(replay, "SyncPvp\n" + error);
    }

    public override void CloseHud()
    {
        viewCommandExecutor.CancelSyncPvpOpeningSequence();
        menuSystems.BattleMenus.SyncPvpMatchOverSequence.Try(words => words.Hide());
        menuSystems.BattleMenus.SyncPvpBattleEndScreen.Try(screen => screen.Hide());
        menuSystems.BattleMenus.SyncPvpBattleHud.Try(display => display.Hide());
    }

    public override void Dispose()
    {
        routineStarter.Stop(_runnerRoutine);
        // If the player leaves early, he gets no more messages about the match.
        _syncPvpRunner?.Finish();
        _mainView = null;
    }

    // Actions of the mode's display

    /// <summary>Hides most of the display while something else covers it.</summary>
    public void HideHud() => menuSystems.BattleMenus.SyncPvpBattleHud.Try(display => display.EnableRenderingOnlyOfOwnTimeIfItsOwnTurn());
    public void ShowHud() => menuSystems.BattleMenus.SyncPvpBattleHud.Try(display => display.EnableRenderingOfEverything());

    string? IGameModeHud.GetOpponentName(EntityId playerId) =>
        syncPvpConfig.Enemy is { Name.Length: > 0, UserId: not LocalMatches.ComputerUserId } && (playerId == EntityId.NO_ENTITY || _state.Get(playerId)?.GetPlayerComponent()?.PlayerId == syncPvpConfig.Enemy.PlayerId)
            ? PlayerText.Of(syncPvpConfig.Enemy.Name) : null;

    void IGameModeHud.HandleTurnAnnounced(EntityId playerId)
    {
        // The service doesn't know about armies of the computer. During their turns it already counts the time of the next player.
        var place = _turnOrder.FindIndex(player => player == _state.Get(playerId).GetPlayerComponent()?.PlayerId);
        if (place < 0) return;
        var next = _turnOrder.Skip(place).Concat(_turnOrder).First(player => player == syncPvpConfig.Me.PlayerId || player == syncPvpConfig.Enemy.PlayerId);
        menuSystems.BattleMenus.SyncPvpBattleHud.Try(display => display.FollowTurn(next == syncPvpConfig.Me.PlayerId));
    }

    void IGameModeHud.HandleVictoryPointChanged(PlayerId playerId, int currentVictoryPointAmount)
    {
        if (playerId == syncPvpConfig.Me.PlayerId)
        {
            _currentVictoryPointAmount = currentVictoryPointAmount;
            menuSystems.BattleMenus.SyncPvpBattleHud.Try(display => display.UpdateFriendlyVictoryPoints(_currentVictoryPointAmount, _currentOpponentVictoryPointAmount));
        }
        else if (playerId == syncPvpConfig.Enemy.PlayerId)
        {
            _currentOpponentVictoryPointAmount = currentVictoryPointAmount;
            menuSystems.BattleMenus.SyncPvpBattleHud.Try(display => display.UpdateEnemyVictoryPoints(_currentOpponentVictoryPointAmount, _currentVictoryPointAmount));
        }
    }

    void IGameModeHud.HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) => continueCallback();
    void IGameModeHud.MakeRoom(bool isNeeded)
    {
        if (isNeeded) HideHud();
        else ShowHud();
    }
}
