using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// The end of a battle, new attempts and leaving it
public sealed partial class KalnMainView
{
    private enum StartBattleSource { PreBattle = 0, RetryAfterDefeat = 1, RetryAfterVictory = 2, RetryAfterPause = 3, WhereToFind = 4 }

    public void EndBattleAndGoToMeta()
    {
        _isLeaving = true;
        SetBattleNotRunning();
        // No units can be placed any more while the battle fades out.
        _globals.menuSystems.BattleMenus.unitDeploymentHud?.Try(hud => hud.Hide());
        LeaveSoundContexts();
        _globals.LeaveBattle?.Invoke(this);
    }

    public void OnBattleRetryAfterVictory() => Retry(StartBattleSource.RetryAfterVictory, saveReplay: true);
    public void OnBattleRetryAfterDefeat() => Retry(StartBattleSource.RetryAfterDefeat, saveReplay: true);
    public void OnBattleRetryAfterPause() => Retry(StartBattleSource.RetryAfterPause, saveReplay: false);

    public void SaveTempReplayToFile()
    {
        if (GetRecordedReplay() is { } replay) ReplayFiles.SaveTempReplay(replay, null);
    }

    public void SaveReplayToFiles() => SaveAndGetRecordedReplay();

    /// <summary>Marks the match as cancelled. It counts neither as a victory nor as a defeat, however the player leaves it.</summary>
    public void CountForNobody() => _isReported = true;

    protected override void OnQuit()
    {
        // Otherwise the playback would continue without the units.
        _gameViews?.StopMessageExecution();
        // A player who stops watching a replay keeps the whole recording, not only the part that he has seen.
        if (_activeGameSource is AReplayGameModeSource) return;
        // Developers' battles don't count for a player's progress, so there is nothing to report.
        if (IsRunning && !_isReported && Loader.Started() && !Initialization.ProvidedBattle) ReportUnseen();
        else SaveReplayToFiles();
    }

    /// <summary>Reports a battle when the game is closed before its end was shown. If it is already decided, the result counts, otherwise it is a surrender.</summary>
    private void ReportUnseen()
    {
        var (mode, query, isDecided) = (_activeGameSource, CreateStatisticQuery(), IsDecided);
        var reason = mode.KnownEnd ?? (isDecided ? GetPlayerEndReason() ?? BattleEndReason.EveryoneLost : BattleEndReason.Surrender);
        SaveResultToReplay(reason.ToString(), query);
        var battle = DescribeEnd(query);
        // There is no penalty if the system has closed the game. At the next start the game reports that the battle was left.
        if (!isDecided && !_hasAgreedToClose && (mode.Options.IsSurrenderPunished || IsEventGone())) return;
        mode.SetBattleStateToFinished();
        var battles = _globals.userProgression.BattleReconciliationProgression;
        if (!isDecided && !_hasAgreedToClose && mode.IsSurrenderFromPauseMenuEnabled && !mode.Options.HasPrize) battles.GiveUpUnseen(Report);
        else
        {
            if (isDecided || mode.IsSurrenderFromPauseMenuEnabled) Report();
            else mode.HandleNeverFought();
            battles.AbortCurrentBattle();
        }
        // Waits for the server's answer, which may contain a part of the rewards.
        _globals.gameServices.Settle();

        // Whether the event has ended, so that the battle no longer counts.
        bool IsEventGone() => mode is APlayerGameModeSource { IsEventGone: true };

        void Report()
        {
            if (IsEventGone()) return;
            // A start that is still waiting for its answer must not be reported after the end.
            if (!isDecided) (mode as AGameModeSource)?.State_BattleAborted();
            // The opponent on another device is told at once, unless he knows already.
            if (mode.KnownEnd == null && !IsBattleOver()) _ = isDecided ? mode.TryCaptureNormalFinish(reason) : mode.TryCaptureSurrender();
            _ = isDecided || mode.IsSurrenderTreatedAsDefeat ? mode.HandleFinishBattle(reason, battle) : mode.HandleBattleSurrender(battle);
        }
    }

    /// <returns>Whether the player has to answer a question first.</returns>
    private bool AskBeforeClosing() => IsRunning && !_isReported && !IsDecided && _gameViews.Hud.AskBeforeClosing(() =>
    {
        _hasAgreedToClose = true;
        QuitUtil.QuitApplication();
    });

    /// <summary>Whether the result is certain, even if it has not been shown yet.</summary>
    private bool IsDecided => _activeGameSource.KnownEnd != null || _runner.Match.GetState().IsMatchFinished();

    private IEnumerator EndBattleGoToMetaLater()
    {
        yield return new WaitSeconds(1);
        EndBattleAndGoToMeta();
    }

    private void CheatFinishBattle(BattleEndReason reason)
    {
        SetBattleOver();
        CancelTutorials();
        ProcessFinishBattle(reason, isCheat: true);
    }

    /// <summary>Called when the match was shown to its end.</summary>
    private void OnFinishBattle()
    {
        if (_lastMatchSurrendered) return;
        SetBattleOver();
        ForgetTutorial();
        Run(Finish(_gameViews));
    }

    private IEnumerator Finish(KalnGameViews views)
    {
        // The next frame is awaited, because the last picture stays behind the result and still shows buttons and speakers.
        yield return null;
        if (views != _gameViews || _lastMatchSurrendered) yield break;
        var reason = GetPlayerEndReason() ?? BattleEndReason.EveryoneLost;
        if (!_activeGameSource.TryCaptureNormalFinish(reason)) ProcessFinishBattle(reason, isCheat: false);
    }

    private void OnBattleSurrender()
    {
        if (!_activeGameSource.PauseSurrender(ContinueSurrender)) ContinueSurrender();
    }

    private void ContinueSurrender()
    {
        SetBattleOver();
        Run(Surrender(_gameViews));
    }

    private IEnumerator Surrender(KalnGameViews views)
    {
        // The next frame is awaited, because the last picture stays behind the result and still shows the menu.
        yield return null;
        if (views != _gameViews || _activeGameSource.TryCaptureSurrender()) yield break;
        if (_activeGameSource.IsSurrenderTreatedAsDefeat) ProcessFinishBattle(BattleEndReason.Surrender, isCheat: false);
        else ProcessFinishSurrender();
    }

    private void OnGameHudBattleRetryAfterPause()
    {
        if (!_activeGameSource.CanRetryConsideringCostsAndOtherRequirements())
        {
            TellWhyNoRetry();
            Run(ReturnToPauseMenu(_gameViews));
            return;
        }
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Battle retry after pause");
        var query = CreateStatisticQuery();
        SaveResultToReplay(nameof(BattleEndReason.Surrender), query);
        // A tutorial may appear before the next battle, so this one has to be over by then.
        SetBattleOver();
        _isReported = true;
        _activeGameSource.HandleBattleRetryAfterPause(DescribeEnd(query));
    }

    /// <summary>Returns to the pause menu, so that nothing happens while the player reads what is missing.</summary>
    private IEnumerator ReturnToPauseMenu(KalnGameViews views)
    {
        views.Pause();
        while (_globals.menuSystems.IsPopupOpen) yield return null;
        if (views != _gameViews) yield break;
        views.Continue();
        views.Hud.ShowPauseMenu(animate: false);
    }

    private void Retry(StartBattleSource source, bool saveReplay)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Battle retry: {0}", source);
        if (LeaveIfEventIsGone()) return;
        if (!_activeGameSource.CanRetryConsideringCostsAndOtherRequirements())
        {
            TellWhyNoRetry();
            return;
        }
        if (saveReplay) SaveReplayToFiles();
        // The result stays visible until here, because it is the only way on if a new attempt isn't possible.
        HideEndScreens();
        RestartLastBattle();
    }

    private static void HideEndScreens()
    {
        foreach (var result in SceneObject.FindAll<EndScreen>().Where(it => !it.IsHidden())) result.Hide();
    }

    private void TellWhyNoRetry()
    {
        var commands = _globals.menuSystems.viewCommandExecutor;
        if (_activeGameSource.WhyNoRetry is { } reason) commands.ShowSimpleMessagePopup(reason);
        else commands.ShowStaminaProductPopup();
    }

    private void SetBattleOver()
    {
        _visualBattleQuery.SetBattleFinishedInVisuals();
        _gameViews.Pause();
        _gameViews.StopMessageExecution();
    }

    /// <summary>Reports the end, and then leaves the battle or starts it again.</summary>
    public void ProcessFinishBattle(BattleEndReason reason, bool isCheat)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Battle over: {0}", reason);
        // A mode may end the battle while it is still running.
        SetBattleOver();
        // The remaining steps of the tutorial are no longer useful.
        ForgetTutorial();
        if (Initialization.ProvidedBattle)
        {
            RestartLastBattle();
            return;
        }
        var query = CreateStatisticQuery();
        SaveResultToReplay(GetPlayerEndReason()?.ToString() ?? "", query);
        _activeGameSource.ProcessFinishBattle(reason, query);
        _activeGameSource.SetBattleStateToFinished();
        CleanupBattle();
        if (_activeGameSource.SkipFinishBattleProcess)
        {
            EndBattleAndGoToMeta();
            return;
        }
        _isReported = true;
        if (!LeaveIfEventIsGone(wasFought: true)) _activeGameSource.HandleFinishBattle(reason, DescribeEnd(query, isCheat))();
    }

    private void ProcessFinishSurrender()
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Battle surrender");
        var query = CreateStatisticQuery();
        _activeGameSource.SetBattleStateToFinished();
        CleanupBattle();
        if (_activeGameSource.SkipFinishBattleProcess)
        {
            EndBattleAndGoToMeta();
            return;
        }
        _lastMatchSurrendered = _isReported = true;
        SaveResultToReplay(nameof(BattleEndReason.Surrender), query);
        if (!LeaveIfEventIsGone(wasFought: true)) _activeGameSource.HandleBattleSurrender(DescribeEnd(query))();
    }

    private bool LeaveIfEventIsGone(bool wasFought = false) => _activeGameSource is APlayerGameModeSource source && source.LeaveIfEventIsGone(wasFought);

    private BattleStatisticQuery CreateStatisticQuery() => new(_runner.Match.GetState(), _runner, _logger, _activeGameSource.BattleGameMode, useCache: true);

    private void SaveResultToReplay(string endReason, BattleStatisticQuery query) =>
        _runner.SaveBattleResultToReplay(endReason, query, _activeGameSource.GetReplayScoreData().SurvivalScore);

    private FinishedBattle DescribeEnd(BattleStatisticQuery query, bool isCheat = false)
    {
        var replay = SaveAndGetRecordedReplay();
        query.PutUnitHealthData(out var heroes, out var enemies);
        return new(
            _runner.Match.GetState(), query, heroes.ConvertAll(health => new BattleEndHealthDto(health)), enemies.ConvertAll(health => new BattleEndHealthDto(health)),
            query.GetUsedAbilitiesPerUnit(_visualBattleQuery.PlayerIdOfHumanOnThisDevice()), GetLootMultiplier(), replay, this, this, isCheat);
    }

    /// <summary>Null for a battle that has never begun.</summary>
    private string? SaveAndGetRecordedReplay() =>
        GetRecordedReplay() is { } replay && _runner.Match.GetState() is var state && (state.IsMatchRunning() || state.IsMatchFinished())
        && Save(replay) is { Success: true } saved ? saved.Replay : null;

    /// <summary>Saves the recording. That of a replay goes to a temporary file, so that it doesn't replace other recordings.</summary>
    private ReplaySaveResult Save(Replay replay) =>
        _activeGameSource is AReplayGameModeSource ? ReplayFiles.SaveTempReplay(replay, null) : ReplayFiles.SaveLastReplay(replay, null);

    /// <summary>Null while the match goes on.</summary>
    private BattleEndReason? GetPlayerEndReason()
    {
        var match = _runner.Match.GetState().GetMatch();
        return match.EndReason switch
        {
            BattleWinnerReason.WonMatch => match.WinnerId == GetDevicePlayer() ? BattleEndReason.PlayerWon : BattleEndReason.EnemyWon,
            BattleWinnerReason.EnemySurrendered => BattleEndReason.Surrender,
            BattleWinnerReason.OutOfRounds => BattleEndReason.OutOfRounds,
            BattleWinnerReason.EveryoneLost => BattleEndReason.EveryoneLost,
            _ => null,
        };

        EntityId GetDevicePlayer() => _gameViews.FirstPlayerEntityIdOfHumanOnThisDevice is var human && human != EntityId.NO_ENTITY ? human : GetFirstPlayer();
    }

    private EntityId GetFirstPlayer() => _runner.Match.GetState().GetPlayers()[0].Id;

    /// <summary>The multiplier for loot, from all surviving units of the first player.</summary>
    private int GetLootMultiplier()
    {
        var sum = 0;
        foreach (var unit in _runner.Match.GetState().GetAllOriginalUnitsOfPlayer(GetFirstPlayer(), onlyAlive: true)) sum += unit.GetComponent<UnitComponent>().LootMultiplierPct;
        return sum;
    }

    private void CleanupBattle()
    {
        KalnViewLogger.AddBreadcrumb("CleanupBattle");
        _activeGameSource?.CloseHud();
        var menus = _globals.menuSystems;
        menus.BattleMenus.unitDeploymentHud?.Try(hud => hud.Hide());
        menus.BattleMenus.kalnGameHud.Try(hud => hud.Hide());
        menus.BattleMenus.unitDraftingHud?.Try(hud => hud.Hide());
        menus.BattleMenus.kalnUnitHudsContainer.Try(container => container.Hide());
        _gameViews.ClearGrid();
        _globals.tutorialStatus?.ResetDisabledTutorials();
        foreach (var key in (ReadOnlySpan<KalnLoggerCustomKey>)
            [KalnLoggerCustomKey.Battle_Map, KalnLoggerCustomKey.Battle_GameMode, KalnLoggerCustomKey.Battle_RunningGroupHandlers,
             KalnLoggerCustomKey.Battle_Player_Units, KalnLoggerCustomKey.Battle_Opponent_Units]) _logger.SetCustomKey(key, "");
        (_logger as KalnLogger)?.ClearReplayOwner();
        LastBattleReplay.Set(GetRecordedReplay());
        KalnViewLogger.AddBreadcrumb("Reset time scale to 1");
        TimeScaler.SetTimeScale(1);
    }
}
