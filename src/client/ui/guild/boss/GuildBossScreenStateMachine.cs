using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>The parts of the guild boss' page that the state machine controls.</summary>
public interface IGuildBossScreen
{
    int CurrentPanel { get; }

    /// <summary>Whether nothing lies over the page.</summary>
    bool IsMenuOnTop { get; }

    void SetLoadingContainerVisibility(bool isVisible);
    void SetFindGuildButtonVisibility(bool isVisible);
    void SetLeaderboardButtonVisibility(bool isVisible);
    void SetGuildIconVisibility(bool isVisible);

    /// <param name="fill">The title; null to hide it.</param>
    void SetStateTitleVisibility(KalnLocalization.LocalizeCallback? fill);

    /// <inheritdoc cref="SetStateTitleVisibility"/>
    void SetStateSubtitleVisibility(KalnLocalization.LocalizeCallback? fill);

    /// <summary>Shows the time until the next season in place of the subtitle.</summary>
    void SetStateSubtitleTimerVisibility(bool isVisible);

    void ShowAllTiersOfCurrentSeason();
    void ClearTiers();
    void ResetForStateSwitch();
    void ShowCurrentSeasonInfo();
    void HideCurrentSeasonInfo();
    void ShowNextSeasonStartsInfo();

    void UpdateBossHealth();
    void UpdateBossHealthImmediately();
    void UpdateEncounters();
    void UpdateGuildMemberBattleActivities();

    void ShowPanel(int index);
    void ShowBattlesPanel();
    void SetScrollToCurrentlyActiveElementOnGettingVisible();

    /// <summary>The button that shows which heroes may fight; null before the page is built.</summary>
    SceneObject? CharacterRestrictionButton { get; }
    void ShowCharacterRestrictionButton();

    /// <summary>Shows the message for suspended guilds, if the guild is suspended.</summary>
    void TryShowGuildSuspendedScreen();
}

/// <summary>The requests that a state can make to <see cref="GuildBossScreenStateMachine"/>.</summary>
public interface IGuildBossScreenStateMachine
{
    void DetermineCurrentStateFromProgression();
    void OnBriefingOpened();
    void OnBriefingClosed();
}

/// <summary>Decides what the guild boss' page shows. Changes by other members wait while the player reads the preview of a battle, or while the page is covered.</summary>
public sealed class GuildBossScreenStateMachine(
    IGuildBossProgression guildBossProgression, IViewCommandExecutor viewCommandExecutor, IGuildBossScreen screen, IFeatureUnlocker featureUnlocker,
    IMetaGameTutorialStarter tutorialStarter) : IGuildBossStateChangedListener, IGuildBossScreenStateMachine
{
    private AGuildBossScreenBaseState? _currentState;
    private bool _isRendering = true, _isLookingAtBattleBriefing, _forceAllowSwitchToSameState;

    // The changes that have happened while the preview was open.
    private bool _hasPendingStateChange, _hasPendingHealthUpdate, _hasPendingEncountersUpdate, _hasPendingStart, _hasPendingCompletion, _hasPendingKill;

    // Calls of the page

    public void HandleOnScreenShown()
    {
        guildBossProgression.AddGuildBossStateChangeListener(this);
        _hasPendingStateChange = _hasPendingHealthUpdate = _hasPendingEncountersUpdate = _hasPendingStart = _hasPendingCompletion = _hasPendingKill = false;
        screen.ShowBattlesPanel();
        SwitchTo<Loading_State>();
        DetermineCurrentStateFromProgression();
        if (featureUnlocker.HasUnlockedGuildBoss() && !featureUnlocker.Has(Seen.GuildBossScreen)) featureUnlocker.TryMark(Seen.GuildBossScreen);
    }

    public void HandleOnScreenHidden() => guildBossProgression.RemoveGuildBossStateChangeListener(this);

    public void EnableRendering()
    {
        (_isRendering, _forceAllowSwitchToSameState) = (true, true);
        DetermineCurrentStateFromProgression();
    }

    public void DisableRendering() => _isRendering = false;
    public void HandleOnFindGuildButtonPressed() => _currentState?.HandleOnFindGuildButtonPressed();
    public void HandleOnShowBriefingButtonTapped(GuildBossEncounterModel encounter) => _currentState?.HandleOnShowBattlePreviewPopupButtonTapped(encounter);

    // Changes by the guild

    public void HandleOnGuildBossStateChanged() => TellOrKeep(ref _hasPendingStateChange, state => state.HandleOnGuildBossStateChanged());
    public void HandleOnGuildBossHealthUpdated() => TellOrKeep(ref _hasPendingHealthUpdate, state => state.HandleOnGuildBossHealthUpdated());
    public void HandleOnEncountersChanged() => TellOrKeep(ref _hasPendingEncountersUpdate, state => state.HandleOnGuildBossEncountersUpdated());
    public void HandleOnGuildBossEncounterStarted() => TellOrKeep(ref _hasPendingStart, state => state.HandleOnGuildBossEncounterStarted());
    public void HandleOnGuildBossEncounterCompleted() => TellOrKeep(ref _hasPendingCompletion, state => state.HandleOnGuildBossEncounterCompleted());
    public void HandleOnGuildBossEncounterKilled() => TellOrKeep(ref _hasPendingKill, state => state.HandleOnGuildBossEncounterKilled());

    public void OnBriefingOpened() => _isLookingAtBattleBriefing = true;

    public void OnBriefingClosed()
    {
        _isLookingAtBattleBriefing = false;
        if (!_isRendering) return;
        Replay(ref _hasPendingHealthUpdate, state => state.HandleOnGuildBossHealthUpdatedImmediately());
        Replay(ref _hasPendingStateChange, state => state.HandleOnGuildBossStateChanged());
        Replay(ref _hasPendingEncountersUpdate, state => state.HandleOnGuildBossEncountersUpdated());
        Replay(ref _hasPendingStart, state => state.HandleOnGuildBossEncounterStarted());
        // A defeat includes the end of the fight, so that only one of both is shown.
        if (!_hasPendingKill) Replay(ref _hasPendingCompletion, state => state.HandleOnGuildBossEncounterCompleted());
        Replay(ref _hasPendingKill, state => state.HandleOnGuildBossEncounterKilled());
        _hasPendingCompletion = false;
    }

    private void TellOrKeep(ref bool isPending, Action<AGuildBossScreenBaseState> tell)
    {
        if (_isLookingAtBattleBriefing) isPending = true;
        else if (_currentState != null) tell(_currentState);
    }

    private void Replay(ref bool isPending, Action<AGuildBossScreenBaseState> tell)
    {
        if (!isPending) return;
        isPending = false;
        // The previous change may have led to another state.
        if (_currentState != null) tell(_currentState);
    }

    // Finding the state

    public void DetermineCurrentStateFromProgression()
    {
        if (!_isRendering) return;
        switch (guildBossProgression.GetCurrentState())
        {
            case GuildBossLogicState.NoGuild: SwitchTo<NotInGuild_State>(); break;
            case GuildBossLogicState.SeasonRunning: SwitchTo<SeasonRunning_BossAlive_State>(); break;
            case GuildBossLogicState.BossRewardPending: SwitchTo<SeasonRunning_BossReward_State>(); break;
            case GuildBossLogicState.LoadingAfterClaimingBossReward: SwitchTo<LoadAfterClaimingGuildBossReward_State>(); break;
            case GuildBossLogicState.SeasonEnding: SwitchTo<SeasonEnding_State>(); break;
            case GuildBossLogicState.SeasonRewardPending: SwitchTo<SeasonEndRewardPending_State>(); break;
            case GuildBossLogicState.LoadingAfterClaimingSeasonReward: SwitchTo<LoadingAfterClaimingSeasonReward_State>(); break;
            case GuildBossLogicState.NextSeasonDidNotStartYet: SwitchTo<SeasonDidNotStartYet_State>(); break;
            default: SwitchTo<Loading_State>(); break;
        }
    }

    private void SwitchTo<T>() where T : AGuildBossScreenBaseState, new()
    {
        if (_currentState is T && !_forceAllowSwitchToSameState)
        {
            // The state is the same, but the boss may be another one.
            if (_currentState is SeasonRunning_BossAlive_State) _currentState.Enter();
            return;
        }
        _forceAllowSwitchToSameState = false;
        _currentState?.Exit();
        T next = new();
        next.Init(screen, guildBossProgression, this, viewCommandExecutor, tutorialStarter, featureUnlocker);
        // Entering a state may already lead to a further one, so that it is set first.
        _currentState = next;
        next.Enter();
    }
}
