using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// How a battle ends, is repeated or left
public sealed partial class KalnMainView
{
    private enum StartBattleSource { PreBattle = 0, RetryAfterDefeat = 1, RetryAfterVictory = 2, RetryAfterPause = 3, WhereToFind = 4 }

    public void EndBattleAndGoToMeta()
    {
        _isLeaving = true;
        SetBattleNotRunning();
        // Nobody is placed any more while the battle fades away.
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

    /// <summary>The match was broken off: it is neither won nor lost, however it is left.</summary>
    public void CountForNobody() => _isReported = true;

    protected override void OnQuit()
    {
        // What is being shown ends with its units, and would go on without them.
        _gameViews?.StopMessageExecution();
        // Who stops watching a recording keeps the whole one, not the part that was seen.
        if (_activeGameSource is AReplayGameModeSource) return;
        // Developers' battles are not part of anybody's way through the game.
        if (IsRunning && !_isReported && Loader.Started() && !Initialization.ProvidedBattle) ReportUnseen();
        else SaveReplayToFiles();
    }

    /// <summary>The game ends before the battle has been shown to its end. What is decided counts, and all else is given up.</summary>
    private void ReportUnseen()
    {
        var (mode, query, isDecided) = (_activeGameSource, CreateStatisticQuery(), IsDecided);
        var reason = mode.KnownEnd ?? (isDecided ? GetPlayerEndReason() ?? BattleEndReason.EveryoneLost : BattleEndReason.Surrender);
        SaveResultToReplay(reason.ToString(), query);
        var battle = DescribeEnd(query);
        // Nobody is punished for what the system has done: the next start tells that the battle was left.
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
        // The answer may bring a part of what was won.
        _globals.gameServices.Settle();

        // Then nothing counts any more.
        bool IsEventGone() => mode is APlayerGameModeSource { IsEventGone: true };

        void Report()
        {
            if (IsEventGone()) return;
            // A start that still waits for its answer must not come after the end.
            if (!isDecided) (mode as AGameModeSource)?.State_BattleAborted();
            // An opponent on another device need not wait, and may have been told already.
            if (mode.KnownEnd == null && !IsBattleOver()) _ = isDecided ? mode.TryCaptureNormalFinish(reason) : mode.TryCaptureSurrender();
            _ = isDecided || mode.IsSurrenderTreatedAsDefeat ? mode.HandleFinishBattle(reason, battle) : mode.HandleBattleSurrender(battle);
        }
    }

    /// <returns>Whether the player has to answer first.</returns>
    private bool AskBeforeClosing() => IsRunning && !_isReported && !IsDecided && _gameViews.Hud.AskBeforeClosing(() =>
    {
        _hasAgreedToClose = true;
        QuitUtil.QuitApplication();
    });

    /// <summary>What is still shown changes nothing.</summary>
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

    /// <summary>The match has been shown to its end.</summary>
    private void OnFinishBattle()
    {
        if (_lastMatchSurrendered) return;
        SetBattleOver();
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
        // The last picture lies behind the result, and still shows the menu.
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
        // Somebody may have a word to say before the next one begins.
        SetBattleOver();
        _isReported = true;
        _activeGameSource.HandleBattleRetryAfterPause(DescribeEnd(query));
    }

    /// <summary>Nothing happens behind the back of whoever reads what is missing.</summary>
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
        // The result stays until then: it is the only way on for whoever cannot begin anew.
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

    /// <summary>Reports the end, and leaves the battle or begins it anew.</summary>
    public void ProcessFinishBattle(BattleEndReason reason, bool isCheat)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Battle over: {0}", reason);
        // A mode may end the battle while it is still being played.
        SetBattleOver();
        // What it still wanted to tell is of no use any more.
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

    /// <summary>There is nothing to watch of a battle that never began.</summary>
    private string? SaveAndGetRecordedReplay() =>
        GetRecordedReplay() is { } replay && _runner.Match.GetState() is var state && (state.IsMatchRunning() || state.IsMatchFinished())
        && Save(replay) is { Success: true } saved ? saved.Replay : null;

    /// <summary>A battle that was only watched pushes no other recording out.</summary>
    private ReplaySaveResult Save(Replay replay) =>
        _activeGameSource is AReplayGameModeSource ? ReplayFiles.SaveTempReplay(replay, null) : ReplayFiles.SaveLastReplay(replay, null);

    /// <summary>None while the match goes on.</summary>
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

    /// <summary>Of all that the first player brought and that still live.</summary>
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
