/*
 * Leads the player from the end of a campaign battle to its result and on from there. A victory
 * may first start a tutorial; ShowResult then opens the screen with one callback to continue and
 * one to fight again. Both go through ShowAfterFirstBattleTutorialAndUnlockUnitScreen, which
 * starts at most one more tutorial, then checks for newly unlocked units and finally runs the
 * action in BattleEndScreenContinueData. Each step gets the next one as an Action, so a step that
 * drops it ends the chain. Battles of campaign events take a shorter path with their own
 * progression.
 */
using System.Collections;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// What follows the battles of campaigns
public sealed partial class BattleMenus
{
    /// <summary>
    /// Item2 of unitsResults isn't passed on to the result. The turns for a lightning victory pass
    /// only if it was achieved, so false with 3 turns gives null.
    /// </summary>
    public void ShowBattleEndOrTutorialAfterVictory(
        IStartTutorialManager? startTutorialManager, (List<UnitEndResult>, UnitEndResult?) unitsResults, LootResult rewards, int stars,
        bool hasLightningVictory, int? turnsNeededForLightningVictory, bool isInTutorialBattle, string campaignId, int currentMatchIndex, Action onClose, Action onRetry,
        CampaignType campaignType, List<AModifier> modifiers)
    {
        var campaign = Player.campaignProgressions.GetCampaign(campaignType, campaignId)!;
        var tutorial = campaign.GetTutorialToTrigger(currentMatchIndex, "afterFirstVictoryBeforeBES");
        // If there is no tutorial manager, or it starts nothing, the result opens at once.
        // Otherwise Show runs only through the callback at the end of the tutorial.
        if (startTutorialManager?.TryStartTutorial(tutorial) == true) GoOnAfterTutorial(OnceGone(Show), [tutorial], campaign);
        else Show();

        void Show() => ShowResult(
            startTutorialManager, unitsResults.Item1, rewards, stars, hasLightningVictory ? turnsNeededForLightningVictory : null, isInTutorialBattle, campaignId, currentMatchIndex,
            onClose, onRetry, campaignType, modifiers);
    }

    /// <summary>
    /// The 0 for stars is what ShowResult later reads as a defeat.
    /// </summary>
    public void ShowBattleEndOrTutorialAfterDefeat(
        IStartTutorialManager startTutorialManager, (List<UnitEndResult>, UnitEndResult?) unitsResults, LootResult rewards, bool isInTutorialBattle,
        string currentCampaignId, int currentLocationIndex, Action onClose, Action onRetry, CampaignType campaignType, List<AModifier> modifiers) => ShowResult(
        startTutorialManager, unitsResults.Item1, rewards, 0, null, isInTutorialBattle, currentCampaignId, currentLocationIndex, onClose, onRetry, campaignType, modifiers);

    private void ShowResult(
        IStartTutorialManager? tutorials, List<UnitEndResult> heroes, LootResult rewards, int stars, int? lightningVictoryTurns, bool isInTutorialBattle, string campaignId,
        int location, Action onClose, Action onRetry, CampaignType campaignType, List<AModifier> modifiers)
    {
        menus.Campaign?.HandleBattleEnded();
        var screen = menus.battleResult.Get()!;
        var campaign = Player.campaignProgressions.GetCampaign(campaignType, campaignId)!;
        // The battle counts as won if stars > 0, so 1 star leads to the victory tutorial and 0 to
        // the one for defeat. Neither callback hands over the screen, so Finish has nothing to
        // hide here, and Repeat hides it itself. The enemies are counted now, not when a button is
        // pressed.
        screen.Show(new(
            campaign, location, stars, lightningVictoryTurns, heroes, rewards.Rewards, !isInTutorialBattle,
            () => BattleEndScreenContinue(tutorials, stars > 0, rewards.Rewards, location, new(onClose), campaignType, campaignId),
            () => BattleEndScreenAndRetry(tutorials, stars > 0, rewards.Rewards, campaignId, location, new(Repeat), campaignType), CountEnemiesLeft(), LineupHelper.CountPlaces(campaign, location), modifiers.Filter<Modifier_UnitXp>()));

        // Runs as the last step of the retry path, after any tutorial and unlocked unit, so it
        // goes by where the player wants to be at that time.
        void Repeat()
        {
            screen.Hide();
            // If the player has chosen to go to another campaign, he leaves instead of fighting here again.
            if (menus.visualQuery.PeekInitialScreenAfterLoading(inhibitOpeningQuestScreen: true) == InitialScreenAfterLoading.DeepLinks) onClose();
            else onRetry();
        }
    }

    /// <summary>Counts the enemies that are left in the match, because the view has removed all units by now. Returns 0 when more enemies were still to come.</summary>
    private static int CountEnemiesLeft()
    {
        // Without a view, or with one that lacks a runner or query, nothing can be counted, so 0
        // can also mean unknown.
        if (Engine.SceneObject.FindAll<KalnMainView>().FirstOrDefault() is not { Runner: { } runner, Query: { } query }) return 0;
        var state = runner.Match.GetState();
        // Units with the Object trait are left out: three enemy units, one of them with the trait,
        // give 2.
        return state.GetPlayers().Exists(player => player.GetPlayerComponent()?.HasPendingUnitsToSpawn() == true) ? 0
            : state.GetAllEnemyUnitsOfPlayer(query.PlayerIdOfHumanOnThisDevice(), onlyHeroes: false).Count(unit => !unit.HasTrait(UnitTrait.Object));
    }

    public void BattleEndScreenContinue(
        IStartTutorialManager? startTutorialManager, bool wasBattleWon, List<LootReward> rewards, int locationIndex, BattleEndScreenContinueData continueData,
        CampaignType campaignType, string? campaignId) =>
        ShowAfterFirstBattleTutorialAndUnlockUnitScreen(startTutorialManager, wasBattleWon, rewards, locationIndex, campaignType, campaignId, continueData);

    public void BattleEndScreenAndRetry(
        IStartTutorialManager? startTutorialManager, bool wasBattleWon, List<LootReward> rewards, string? campaignId, int locationIndex,
        BattleEndScreenContinueData continueData, CampaignType campaignType)
    {
        // If CanPay returns false, the chain doesn't start: no tutorial, no unlocked unit, and the
        // action in continueData isn't run.
        if (ShowCampaignBattlePreviewPopupCommand.CanPay(menus, Player.campaignProgressions.GetCampaign(campaignType, campaignId!)!, locationIndex))
            ShowAfterFirstBattleTutorialAndUnlockUnitScreen(startTutorialManager, wasBattleWon, rewards, locationIndex, campaignType, campaignId, continueData);
    }

    /// <summary>Shows a tutorial that is due after the battle, and heroes that have joined introduce themselves.</summary>
    public void ShowAfterFirstBattleTutorialAndUnlockUnitScreen(
        IStartTutorialManager? startTutorialManager, bool wasBattleWon, List<LootReward> rewards, int locationIndex, CampaignType campaignType, string? campaignId,
        BattleEndScreenContinueData continueData)
    {
        var campaign = Player.campaignProgressions.GetCampaign(campaignType, campaignId!)!;
        string Due(string trigger) => campaign.GetTutorialToTrigger(locationIndex, trigger);
        var (always, won, lost) = (Due("afterFirstBattleAfterBES"), Due("afterFirstVictoryAfterBES"), Due("afterFirstDefeatAfterBES"));
        // The tutorial is skipped when the player has chosen where to go.
        if (menus.visualQuery.HasChosenPlace) GoOn();
        else if (startTutorialManager?.TryStartTutorial(always) == true) Listen(always);
        else if (startTutorialManager?.TryStartTutorial(wasBattleWon ? won : lost) == true) Listen(won, lost);
        else GoOn();

        void Listen(params ReadOnlySpan<string> tutorials)
        {
            // The tutorial must not lie over the result.
            menus.battleResult.Hide();
            GoOnAfterTutorial(GoOn, tutorials, campaign);
        }

        // A hero who has joined in this battle may unlock another campaign.
        void GoOn() => menus.viewCommandExecutor.ShowIfNeededUnlockedUnitScreen(
            Finish, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: rewards.Exists(it => it.Reward is { Type: RewardType.Hero, Id: { } id } && Player.UnitProgression.IsPendingUnlock(id)));

        // Both parts are optional: data without a screen, as ShowResult builds it, just runs the
        // action. A given screen is hidden before the action takes over.
        void Finish()
        {
            continueData.BattleEndScreen?.Hide();
            continueData.PostAction?.Invoke();
        }
    }

    /// <summary>
    /// To be called only after TryStartTutorial has returned true. The names are marked at the
    /// start of the tutorial, so it counts as shown even if the player leaves halfway. Empty names
    /// are skipped.
    /// </summary>
    private static void GoOnAfterTutorial(Action next, ReadOnlySpan<string> shown, ICampaignProgression campaign)
    {
        foreach (var tutorial in shown)
            if (!string.IsNullOrEmpty(tutorial)) campaign.MarkTutorialAsShown(tutorial);
        // The tutorial manager drops this callback when the player leaves the scene meanwhile.
        Globals.Get().tutorialManager.OnTutorialFinishedOneShot = next;
    }

    /// <summary>Waits until the speaker of a tutorial has disappeared, because the last picture of the battle is shown behind the result.</summary>
    private static Action OnceGone(Action show)
    {
        // The view is looked up when the tutorial ends, not when this action is made. The wait
        // runs on an active view; without one, show runs at once.
        return () =>
        {
            if (Engine.SceneObject.FindAll<KalnMainView>().FirstOrDefault(static it => it.ActiveAndEnabled) is { } view) view.Run(Wait());
            else show();
        };

        IEnumerator Wait()
        {
            for (var frame = 0; frame < 2; frame++) yield return null;
            show();
        }
    }

    // The campaigns of events

    public void ShowCampaignEventVictoryBattleEndPopup(
        int starsEarned, bool hasLightningVictory, int? turnsNeededForLightningVictory, (List<UnitEndResult>, UnitEndResult?) unitsResults, LootResult rewards,
        bool hideRetryButton, int retryStaminaCost, Action onScreenClosed, Action onRetry, List<AModifier> modifiers, CampaignEventBattleLocation location, IStartTutorialManager startTutorialManager,
        BattleEndCampaignEventsProgressBarSection.ShowViewData? progressBarSectionShowViewData, BattleEndCampaignEventsProgressBarSection.AnimateProgressBarViewData? progressBarSectionAnimateViewData)
    {
        // This tutorial comes from the event progression and is marked in the global
        // tutorialStatus, not in a campaign, which is why GoOnAfterTutorial isn't used.
        var tutorial = Player.CampaignEventProgression.GetTutorialToTrigger(location, "afterFirstVictoryBeforeBES");
        if (startTutorialManager?.TryStartTutorial(tutorial) == true)
        {
            Globals.Get().tutorialStatus!.MarkTutorialAsShown(tutorial);
            Globals.Get().tutorialManager.OnTutorialFinishedOneShot = OnceGone(Show);
        }
        else Show();

        // The token progression is read when the result opens, so after a tutorial it reflects
        // that later moment.
        void Show() => kalnBattleEnd.Get()!.ShowEventVictory(
            starsEarned, hasLightningVictory, turnsNeededForLightningVictory, unitsResults, rewards, hideRetryButton, retryStaminaCost, onScreenClosed, onRetry,
            Player.CampaignEventProgression.GetCampaignTokenProgression(location), modifiers, progressBarSectionShowViewData, progressBarSectionAnimateViewData);
    }

    public void ShowCampaignEventDefeatBattleEndPopup(
        CampaignEventBattleLocation location, (List<UnitEndResult>, UnitEndResult?) unitsResults, LootResult rewards, bool hideRetryButton, int retryStaminaCost,
        Action onScreenClosed, Action onRetry, List<AModifier> modifiers) => kalnBattleEnd.Get()!.ShowEventDefeat(
            unitsResults, rewards, hideRetryButton, retryStaminaCost, onScreenClosed, onRetry, Player.CampaignEventProgression.GetCampaignTokenProgression(location), modifiers);
}

/// <summary>What happens when the player leaves the result of a campaign battle.</summary>
/// <param name="BattleEndScreen">The result; null if the battle was left without one.</param>
public readonly record struct BattleEndScreenContinueData(Action? PostAction, BattleEndScreen? BattleEndScreen = null);
