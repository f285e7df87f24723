using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// The notices when the menus open, one after the other
public sealed partial class ViewCommandExecutor
{
    public void ShowDevInfoNotification(string text) => menus.notificationView.ShowDevInfoNotification(text);

    public void ShowWelcomeBackIntroPopup()
    {
        var welcome = menus.Player.WelcomeBackProgression;
        var rewards = welcome.GetStartingRewards();
        var popup = menus.welcomeBackIntroPopup.Get()!;
        popup.Show(new(rewards, () =>
        {
            // After the end of the event, the rewards are sent to the inbox instead.
            if (welcome.ReadyToStart()) Claim();
            popup.AnimateHide();
            // A player who left the game early may not have unlocked quests.
            if (menus.Player.FeatureUnlocker.HasUnlockedQuests()) ToQuests(true, null);
            else ToInitialScreenAfterLoading(inhibitOpeningQuestScreen: true);
        }));

        void Claim()
        {
            welcome.ClaimStartRewards();
            // Not every reward flies to a counter, and equal ones are shown as one.
            var shown = rewards.Sum();
            foreach (var (trigger, reward) in Self.QueueManualAnimationTriggeringOfAllRewardResources(shown))
                trigger?.Execute(new(popup.RewardWidgets[shown.IndexOf(reward)].RectTransform.OnScreen().Center, 0));
        }
    }

    public void ShowWelcomeBackOutroPopup()
    {
        var welcome = menus.Player.WelcomeBackProgression;
        var rewards = welcome.GetEndingRewards();
        var popup = menus.welcomeBackOutroPopup.Get()!;
        popup.Show(new(rewards, Claim, Self.OpenDiscord, () =>
        {
            Claim();
            Self.ToDoduvAdo();
        }));

        void Claim()
        {
            // After the end of the event, the rewards are sent to the inbox instead.
            if (welcome.ReadyToEnd())
            {
                Self.ShowGenericRewardSequence([.. rewards.Select(reward => new LootReward { Reward = reward })]);
                welcome.ClaimEndRewards();
            }
            popup.AnimateHide();
        }
    }

    /// <returns>Whether the popup is shown. It appears once, after the first part of the campaign is won.</returns>
    public bool ShowPostTutorialPopupIfNecessary()
    {
        var player = menus.Player;
        if (!player.FeatureUnlocker.CanShowEndOfTutorialPopup() || player.FeatureUnlocker.Has(Seen.EndOfTutorial)) return false;
        player.FeatureUnlocker.TryMark(Seen.EndOfTutorial);
        HideResourceBar();
        var popup = menus.endOfTutorialPopup.Get()!;
        popup.Show(() =>
        {
            player.userFunnelProgression.AddFunnelStep(Globals.Get()?.gameConfigData?.gameConfigDto?.globalValues.funnel?.endOfTutorialPopup_Continue, CampaignType.Standard);
            ShowResourceBar(hidePlusIcons: false);
            popup.AnimateHide();
            menus.ForgetWayAfterBattle();
            ToQuests(false, null);
            if (player.FeatureUnlocker.GetGlobalTutorials()?.AfterClosingEndOfTutorialPopup is { } tutorial) menus.TutorialStarter.TryStartTutorial(tutorial);
        }, GetOpenedByCampaign());
        return true;
    }
}
