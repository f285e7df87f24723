using System.Collections;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Out of the battles of campaigns
public sealed partial class BattleMenus
{
    public void ShowBattleEndOrTutorialAfterVictory(
        IStartTutorialManager? startTutorialManager, (List<UnitEndResult>, UnitEndResult?) unitsResults, LootResult rewards, int stars,
        bool hasLightningVictory, int? turnsNeededForLightningVictory, bool isInTutorialBattle, string campaignId, int currentMatchIndex, Action onClose, Action onRetry,
        CampaignType campaignType, List<AModifier> modifiers)
    {
        var campaign = Player.campaignProgressions.GetCampaign(campaignType, campaignId)!;
        var tutorial = campaign.GetTutorialToTrigger(currentMatchIndex, "afterFirstVictoryBeforeBES");
        if (startTutorialManager?.TryStartTutorial(tutorial) == true) GoOnAfterTutorial(OnceGone(Show), [tutorial], campaign);
        else Show();

        void Show() => ShowResult(
            startTutorialManager, unitsResults.Item1, rewards, stars, hasLightningVictory ? turnsNeededForLightningVictory : null, isInTutorialBattle, campaignId, currentMatchIndex,
            onClose, onRetry, campaignType, modifiers);
    }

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
        screen.Show(new(
            campaign, location, stars, lightningVictoryTurns, heroes, rewards.Rewards, !isInTutorialBattle,
            () => BattleEndScreenContinue(tutorials, stars > 0, rewards.Rewards, location, new(onClose), campaignType, campaignId),
            () => BattleEndScreenAndRetry(tutorials, stars > 0, rewards.Rewards, campaignId, location, new(Repeat), campaignType), CountEnemiesLeft(), LineupHelper.CountPlaces(campaign, location), modifiers.Filter<Modifier_UnitXp>()));

        void Repeat()
        {
            screen.Hide();
            // Whoever has just been told of another campaign, and wants to go there, does not fight here again.
            if (menus.visualQuery.PeekInitialScreenAfterLoading(inhibitOpeningQuestScreen: true) == InitialScreenAfterLoading.DeepLinks) onClose();
            else onRetry();
        }
    }

    /// <summary>By the match itself: nobody stands on the board any more. None where more were to come.</summary>
    private static int CountEnemiesLeft()
    {
        if (Engine.SceneObject.FindAll<KalnMainView>().FirstOrDefault() is not { Runner: { } runner, Query: { } query }) return 0;
        var state = runner.Match.GetState();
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
        if (ShowCampaignBattlePreviewPopupCommand.CanPay(menus, Player.campaignProgressions.GetCampaign(campaignType, campaignId!)!, locationIndex))
            ShowAfterFirstBattleTutorialAndUnlockUnitScreen(startTutorialManager, wasBattleWon, rewards, locationIndex, campaignType, campaignId, continueData);
    }

    /// <summary>Somebody may have a word to say about the battle, and heroes who have joined introduce themselves before it is left.</summary>
    public void ShowAfterFirstBattleTutorialAndUnlockUnitScreen(
        IStartTutorialManager? startTutorialManager, bool wasBattleWon, List<LootReward> rewards, int locationIndex, CampaignType campaignType, string? campaignId,
        BattleEndScreenContinueData continueData)
    {
        var campaign = Player.campaignProgressions.GetCampaign(campaignType, campaignId!)!;
        string Due(string trigger) => campaign.GetTutorialToTrigger(locationIndex, trigger);
        var (always, won, lost) = (Due("afterFirstBattleAfterBES"), Due("afterFirstVictoryAfterBES"), Due("afterFirstDefeatAfterBES"));
        // Nobody speaks to a player who has just chosen where to go.
        if (menus.visualQuery.HasChosenPlace) GoOn();
        else if (startTutorialManager?.TryStartTutorial(always) == true) Listen(always);
        else if (startTutorialManager?.TryStartTutorial(wasBattleWon ? won : lost) == true) Listen(won, lost);
        else GoOn();

        void Listen(params ReadOnlySpan<string> tutorials)
        {
            // Nobody reads two things that lie over each other.
            menus.battleResult.Hide();
            GoOnAfterTutorial(GoOn, tutorials, campaign);
        }

        // Whoever has joined in this battle may know the way to another campaign.
        void GoOn() => menus.viewCommandExecutor.ShowIfNeededUnlockedUnitScreen(
            Finish, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: rewards.Exists(it => it.Reward is { Type: RewardType.Hero, Id: { } id } && Player.UnitProgression.IsPendingUnlock(id)));

        void Finish()
        {
            continueData.BattleEndScreen?.Hide();
            continueData.PostAction?.Invoke();
        }
    }

    private static void GoOnAfterTutorial(Action next, ReadOnlySpan<string> shown, ICampaignProgression campaign)
    {
        foreach (var tutorial in shown)
            if (!string.IsNullOrEmpty(tutorial)) campaign.MarkTutorialAsShown(tutorial);
        // Whoever leaves the scene meanwhile is not called back into it.
        Globals.Get().tutorialManager.OnTutorialFinishedOneShot = next;
    }

    /// <summary>Behind the result stands the battle as it was drawn last, and whoever has just spoken must be out of that picture.</summary>
    private static Action OnceGone(Action show)
    {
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

    // Campaigns of an event

    public void ShowCampaignEventVictoryBattleEndPopup(
        int starsEarned, bool hasLightningVictory, int? turnsNeededForLightningVictory, (List<UnitEndResult>, UnitEndResult?) unitsResults, LootResult rewards,
        bool hideRetryButton, int retryStaminaCost, Action onScreenClosed, Action onRetry, List<AModifier> modifiers, CampaignEventBattleLocation location, IStartTutorialManager startTutorialManager,
        BattleEndCampaignEventsProgressBarSection.ShowViewData? progressBarSectionShowViewData, BattleEndCampaignEventsProgressBarSection.AnimateProgressBarViewData? progressBarSectionAnimateViewData)
    {
        var tutorial = Player.CampaignEventProgression.GetTutorialToTrigger(location, "afterFirstVictoryBeforeBES");
        if (startTutorialManager?.TryStartTutorial(tutorial) == true)
        {
            Globals.Get().tutorialStatus!.MarkTutorialAsShown(tutorial);
            Globals.Get().tutorialManager.OnTutorialFinishedOneShot = OnceGone(Show);
        }
        else Show();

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
/// <param name="BattleEndScreen">None where the battle was left without one.</param>
public readonly record struct BattleEndScreenContinueData(Action? PostAction, BattleEndScreen? BattleEndScreen = null);
