using KalnMeta;

namespace KalnClient;

// What waits to be told when the player comes back to a quiet place
public sealed partial class KalnNavigation
{
    /// <summary>At most one popup, the most important one. What nobody has earned or asked for waits for the first page.</summary>
    public void ShowFlowActions(bool showPowerLevelUpSequenceScreenIfNecessary)
    {
        var (commands, player) = (menus.viewCommandExecutor, menus.Player);
        // Pages also open behind what is being told already.
        if (player.FeatureUnlocker.IsSilentModeEnabled() || menus.IsPopupOpen) return;
        if (player.WelcomeBackProgression.ReadyToStart()) commands.ShowWelcomeBackIntroPopup();
        else if (player.WelcomeBackProgression.ReadyToEnd()) commands.ShowWelcomeBackOutroPopup();
        else if (menus.TutorialStarter.IsAnyTutorialActive())
        {
            // Nothing comes between a lesson and the player, unless it is about that.
            if (showPowerLevelUpSequenceScreenIfNecessary && menus.TutorialStarter.ShowPowerLevelSequence()) commands.ShowPowerLevelUpSequenceScreenIfNecessary();
            else menus.Announcements.Expect();
        }
        else commands.ShowIfNeededInboxItems(() =>
        {
            if (showPowerLevelUpSequenceScreenIfNecessary && commands.ShowPowerLevelUpSequenceScreenIfNecessary()
                || commands.ShowElderShopUnlockedPopupIfNecessary() || commands.ShowCampaignUnlockedPopupIfNecessary(() => { })) return;
            // Whatever brought a hero's last shard, nobody is left waiting.
            commands.ShowIfNeededUnlockedUnitScreen(null, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: false);
            menus.Announcements.Expect();
        });
    }
}
