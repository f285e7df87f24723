/*
 * Sets up the guild boss page for one part of the season and decides how it answers events
 * meanwhile. A state gets its collaborators through Init, which has to run first; Enter then
 * arranges the page, the HandleOn methods react to events, and Exit takes the state's changes back
 * before the common reset. States do not name their successor: they ask the state machine to
 * determine it from the progression, either on a change of the boss' state or when a reward popup
 * has closed.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>What the guild boss' page does in one part of the season. Each time that part begins, a new object is made.</summary>
public abstract class AGuildBossScreenBaseState
{
    protected IGuildBossScreen Screen { get; private set; } = null!;
    protected IGuildBossProgression Boss { get; private set; } = null!;
    protected IGuildBossScreenStateMachine StateMachine { get; private set; } = null!;
    protected IViewCommandExecutor ViewCommandExecutor { get; private set; } = null!;
    protected IMetaGameTutorialStarter TutorialStarter { get; private set; } = null!;
    protected IFeatureUnlocker FeatureUnlocker { get; private set; } = null!;

    /// <summary>
    /// Hands over the collaborators after construction, so derived states need no constructor of
    /// their own. Until then the properties hold null in spite of their types.
    /// </summary>
    internal void Init(
        IGuildBossScreen screen, IGuildBossProgression boss, IGuildBossScreenStateMachine stateMachine, IViewCommandExecutor viewCommandExecutor, IMetaGameTutorialStarter tutorialStarter,
        IFeatureUnlocker featureUnlocker) =>
        (Screen, Boss, StateMachine, ViewCommandExecutor, TutorialStarter, FeatureUnlocker) = (screen, boss, stateMachine, viewCommandExecutor, tutorialStarter, featureUnlocker);

    public abstract void Enter();

    /// <summary>
    /// Not virtual, so a derived state cannot skip the reset. Its own cleanup goes first, while the
    /// screen is still as the state has left it.
    /// </summary>
    public void Exit()
    {
        ExitInternal();
        Screen.ResetForStateSwitch();
    }

    /// <summary>
    /// Takes back what Enter has switched on. A state without an override relies on the reset in
    /// Exit alone.
    /// </summary>
    protected virtual void ExitInternal() { }

    /// <summary>
    /// By default a change leads to a new look at the progression. The reward states override this
    /// to stay until their popup is closed. The handlers below ignore their event unless a state
    /// overrides them.
    /// </summary>
    public virtual void HandleOnGuildBossStateChanged() => StateMachine.DetermineCurrentStateFromProgression();
    public virtual void HandleOnShowBattlePreviewPopupButtonTapped(GuildBossEncounterModel encounter) { }
    public virtual void HandleOnGuildBossHealthUpdated() { }
    public virtual void HandleOnGuildBossHealthUpdatedImmediately() { }
    public virtual void HandleOnGuildBossEncountersUpdated() { }
    public virtual void HandleOnFindGuildButtonPressed() { }
    public virtual void HandleOnGuildBossEncounterKilled() { }
    public virtual void HandleOnGuildBossEncounterCompleted() { }
    public virtual void HandleOnGuildBossEncounterStarted() { }
}

/// <summary>
/// Has no handlers of its own: the inherited answer to a change of the boss' state is what leads
/// out of loading.
/// </summary>
public class Loading_State : AGuildBossScreenBaseState
{
    public override void Enter() => Screen.SetLoadingContainerVisibility(true);
    protected override void ExitInternal() => Screen.SetLoadingContainerVisibility(false);
}

/// <summary>The reward was claimed, and the next boss is being loaded.</summary>
public class LoadAfterClaimingGuildBossReward_State : AGuildBossScreenBaseState
{
    public override void Enter() => Screen.SetLoadingContainerVisibility(true);

    protected override void ExitInternal()
    {
        Screen.SetLoadingContainerVisibility(false);
        // Requested when loading ends, not when it begins, so the scroll goes to the element that
        // is active after the claim.
        Screen.SetScrollToCurrentlyActiveElementOnGettingVisible();
    }
}

/// <summary>
/// Behaves exactly like its base, with the scroll on leaving; just the type tells the two apart.
/// </summary>
public sealed class LoadingAfterClaimingSeasonReward_State : LoadAfterClaimingGuildBossReward_State;

public sealed class NotInGuild_State : AGuildBossScreenBaseState
{
    public override void Enter()
    {
        // Exit of a previous state resets the screen too. Doing it here covers an entry where no
        // state was left before.
        Screen.ResetForStateSwitch();
        Screen.ShowBattlesPanel();
        Screen.HideCurrentSeasonInfo();
        Screen.SetFindGuildButtonVisibility(true);
        Screen.SetGuildIconVisibility(true);
        Screen.SetStateTitleVisibility(KalnLocalization.Ui.GuildBossScreen_StateTitle_NoGuild);
        Screen.SetStateSubtitleVisibility(KalnLocalization.Ui.GuildBossScreen_StateSubtitle_NoGuild);
    }

    protected override void ExitInternal()
    {
        Screen.SetFindGuildButtonVisibility(false);
        Screen.SetGuildIconVisibility(false);
        // Null withdraws the text that Enter has set.
        Screen.SetStateTitleVisibility(null);
        Screen.SetStateSubtitleVisibility(null);
    }

    public override void HandleOnFindGuildButtonPressed() => ViewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Chat, null, null);
}

public sealed class SeasonDidNotStartYet_State : AGuildBossScreenBaseState
{
    public override void Enter()
    {
        Screen.SetLeaderboardButtonVisibility(true);
        Screen.ShowNextSeasonStartsInfo();
        // Without a season id no title is set, but the timer below is shown all the same. The
        // callback keeps the id read at this moment.
        if (Boss.GetSeasonId() is { } season) Screen.SetStateTitleVisibility(title => KalnLocalization.Ui.GuildBossScreen_StateTitle_SeasonDidNotStartYet_State(title, season));
        Screen.SetStateSubtitleTimerVisibility(true);
    }

    protected override void ExitInternal()
    {
        Screen.SetLeaderboardButtonVisibility(false);
        Screen.SetStateTitleVisibility(null);
        Screen.SetStateSubtitleTimerVisibility(false);
    }
}

/// <summary>The guild is fighting a boss.</summary>
public sealed class SeasonRunning_BossAlive_State : AGuildBossScreenBaseState
{
    public override void Enter()
    {
        Screen.ShowAllTiersOfCurrentSeason();
        Screen.ShowCurrentSeasonInfo();
        Screen.ShowCharacterRestrictionButton();
        // A null or empty id fails the length pattern, so no tutorial is tried. The check is made
        // once per Enter: if another menu is on top at that time, this state does not try again
        // later.
        if (Boss.GetMetaTutorialId() is { Length: > 0 } tutorial && !FeatureUnlocker.HasSeenTutorial(tutorial) && Screen.IsMenuOnTop) TutorialStarter.TryStartTutorial(tutorial);
    }

    /// <summary>
    /// The button can be null, hence the conditional call.
    /// </summary>
    protected override void ExitInternal() => Screen.CharacterRestrictionButton?.SetActive(false);

    public override void HandleOnGuildBossStateChanged()
    {
        // Comes before the state is determined, because that call may already leave this state.
        Screen.TryShowGuildSuspendedScreen();
        StateMachine.DetermineCurrentStateFromProgression();
    }

    public override void HandleOnShowBattlePreviewPopupButtonTapped(GuildBossEncounterModel encounter)
    {
        // The state machine hears of the briefing before the popup opens, and OnBriefingClosed
        // travels along as the popup's closing callback. The two calls belong together, so keep
        // them paired.
        StateMachine.OnBriefingOpened();
        ViewCommandExecutor.ShowGuildBossBattlePreviewPopup(encounter, StateMachine.OnBriefingClosed);
    }

    public override void HandleOnGuildBossHealthUpdated() => Screen.UpdateBossHealth();
    public override void HandleOnGuildBossHealthUpdatedImmediately() => Screen.UpdateBossHealthImmediately();
    public override void HandleOnGuildBossEncountersUpdated() => Screen.UpdateEncounters();
    /// <summary>
    /// Start, completion and kill refresh the members' activities and nothing more. A kill does not
    /// switch the state here; that is left to HandleOnGuildBossStateChanged.
    /// </summary>
    public override void HandleOnGuildBossEncounterStarted() => Screen.UpdateGuildMemberBattleActivities();
    public override void HandleOnGuildBossEncounterCompleted() => Screen.UpdateGuildMemberBattleActivities();
    public override void HandleOnGuildBossEncounterKilled() => Screen.UpdateGuildMemberBattleActivities();
}

/// <summary>A boss was defeated. Nothing else is shown until the player has claimed the reward.</summary>
public sealed class SeasonRunning_BossReward_State : AGuildBossScreenBaseState
{
    public override void Enter()
    {
        Screen.ClearTiers();
        Screen.ShowCurrentSeasonInfo();
        // Has to stay the last step: when no reward is pending, the popup method invokes the
        // callback at once, so the next state may be determined while Enter is still running.
        ViewCommandExecutor.ShowGuildBossRewardPopup(StateMachine.DetermineCurrentStateFromProgression);
    }

    /// <summary>
    /// Swallows the event that the base class would answer by determining the state. The way out is
    /// the callback given to the popup, which runs after the claim.
    /// </summary>
    public override void HandleOnGuildBossStateChanged() { }
}

public sealed class SeasonEnding_State : AGuildBossScreenBaseState
{
    public override void Enter()
    {
        Screen.ShowCurrentSeasonInfo();
        // Passes the current panel back in, so the player's choice is kept, whereas
        // NotInGuild_State asks for the battles panel.
        Screen.ShowPanel(Screen.CurrentPanel);
        Screen.SetLeaderboardButtonVisibility(true);
        if (Boss.GetSeasonId() is { } season) Screen.SetStateTitleVisibility(title => KalnLocalization.Ui.GuildBossScreen_StateTitle_SeasonEnding(title, season));
        Screen.SetStateSubtitleVisibility(KalnLocalization.Ui.GuildBossScreen_StateSubtitle_SeasonEnding);
    }

    protected override void ExitInternal()
    {
        Screen.SetLeaderboardButtonVisibility(false);
        Screen.SetStateTitleVisibility(null);
        Screen.SetStateSubtitleVisibility(null);
    }
}

/// <inheritdoc cref="SeasonRunning_BossReward_State"/>
public sealed class SeasonEndRewardPending_State : AGuildBossScreenBaseState
{
    /// <summary>
    /// Unlike the state for a single boss' reward, this one does not clear the tiers. The callback
    /// again comes last, since it can run before the method returns.
    /// </summary>
    public override void Enter()
    {
        Screen.ShowCurrentSeasonInfo();
        ViewCommandExecutor.ShowGuildBossSeasonEndRewardPopup(StateMachine.DetermineCurrentStateFromProgression);
    }

    /// <summary>
    /// Ignored for the same reason as with a boss' reward: the popup's callback moves the page on.
    /// </summary>
    public override void HandleOnGuildBossStateChanged() { }
}
