using KalnMeta;

namespace KalnClient;

// Messages that wait until the player comes back to one of the main pages
public sealed partial class KalnNavigation
{
    /// <summary>Shows the most important waiting popup, at most one. Announcements that the player has not earned or asked for wait for the home screen.</summary>
    public void ShowFlowActions(bool showPowerLevelUpSequenceScreenIfNecessary)
    {
        var (commands, player) = (menus.viewCommandExecutor, menus.Player);
        // The page may have opened behind a popup that is being shown.
        if (player.FeatureUnlocker.IsSilentModeEnabled() || menus.IsPopupOpen) return;
        if (player.WelcomeBackProgression.ReadyToStart()) commands.ShowWelcomeBackIntroPopup();
        else if (player.WelcomeBackProgression.ReadyToEnd()) commands.ShowWelcomeBackOutroPopup();
        else if (menus.TutorialStarter.IsAnyTutorialActive())
        {
            // During a tutorial only the power level popup can appear, and only if the tutorial allows it. Announcements wait until the tutorial is over.
            if (showPowerLevelUpSequenceScreenIfNecessary && menus.TutorialStarter.ShowPowerLevelSequence()) commands.ShowPowerLevelUpSequenceScreenIfNecessary();
            else menus.Announcements.Expect();
        }
        else commands.ShowIfNeededInboxItems(() =>
        {
            if (showPowerLevelUpSequenceScreenIfNecessary && commands.ShowPowerLevelUpSequenceScreenIfNecessary()
                || commands.ShowElderShopUnlockedPopupIfNecessary() || commands.ShowCampaignUnlockedPopupIfNecessary(() => { })) return;
            // A hero whose last shard has been found is always unlocked here, wherever the shard came from.
            commands.ShowIfNeededUnlockedUnitScreen(null, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: false);
            menus.Announcements.Expect();
        });
    }
}
