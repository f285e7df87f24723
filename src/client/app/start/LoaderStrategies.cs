using Art;
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>The tasks of a part of the game before and after its scenes are loaded.</summary>
public interface ILoaderStrategy
{
    /// <summary>Called before a scene of another part is loaded.</summary>
    void OnModuleChange();

    /// <summary>Called when the new scene is ready and the loading screen begins to fade.</summary>
    void OnLoaderStartedFadingOut(bool isInitialAppLoad, bool isStartOfSession);
    void OnLoaderFinishedFadingOut();

    /// <summary>Called when the loading screen covers everything.</summary>
    /// <param name="disposable">The object of the old scene that has to be disposed of.</param>
    void OnLoaderFinishedFadingIn(IBremDisposable? disposable);
}

public sealed partial class MenuSystems
{
    /// <summary>Called when the player has gone to another place than the one planned after the last battle.</summary>
    public void ForgetWayAfterBattle()
    {
        visualQuery.ClearOverrideTargetMenuWhenGoingBackToMeta();
        (StepAfterBattle, AfterVictory, WayFromBattle) = (null, null, null);
        CampaignEventMap.ResetBeforeBattleData();
        MachinesOfWarMap.ResetBeforeBattleData();
    }
}

/// <summary>Decides which popups and which page the player sees first.</summary>
public sealed class MetaStrategy(MenuSystems menus, UserProgression player) : ILoaderStrategy
{
    private bool _isAnywhere, _isHomeStandingIn;

    private IViewCommandExecutor Commands => menus.viewCommandExecutor;

    public void OnModuleChange()
    {
        menus.TutorialStarter.SetActive(false);
        SoundPlayer.Instance?.OnLoadLevel();
        Globals.Get()?.tutorialManager?.Destroy();
        Commands.UseMainThreadFreezeDetectorInMetaIfNecessary(false);
    }

    public void OnLoaderFinishedFadingIn(IBremDisposable? disposable)
    {
        if (MemoryGameConfigToggles.disposeDisposableInLoaderStrategies) disposable?.Dispose();
        // Screens that were open in the battle were closed with its scene.
        if (disposable != null) menus.GuiTracking.HandleClosingGui(GuiId.Everything);
        (disposable as KalnMainView)?.Initialization.OnLoadToMeta();
    }

    /// <summary>Prepares the campaign, because most players go there next.</summary>
    public void OnLoaderFinishedFadingOut()
    {
        FpsStabilizer.GetSingleton().Enable();
        if (Camera.CanRender && menus.Campaign?.Next is var (_, campaign, index)) _ = PlaceArt.Prepare(ContentUniverse.GetTheme(campaign.battles[index].boardId ?? "").ToString());
    }

    public void OnLoaderStartedFadingOut(bool isInitialAppLoad, bool isStartOfSession)
    {
        SoundPlayer.Instance?.PlayMainTheme();
        if (!isInitialAppLoad) Globals.Get()?.LoadGameConfigIfUpdated("Meta");
        player.productsProgression.FetchMerchantProductsIfNeeded();
        menus.TutorialStarter.SetActive(true);
        Commands.ShowDebugElementsIfNecessary();
        Commands.UseMainThreadFreezeDetectorInMetaIfNecessary(true);
        _isAnywhere = _isHomeStandingIn = false;
        if (player.FeatureUnlocker.IsSilentModeEnabled()) GoToInitialScreen(false);
        else CheckAccountDeletion(isInitialAppLoad, isStartOfSession);
        // There has to be a page behind the popup that delays the others.
        if (_isAnywhere) return;
        Commands.ToHome(false);
        _isHomeStandingIn = true;
    }

    private void GoToInitialScreen(bool inhibitOpeningQuestScreen)
    {
        _isAnywhere = true;
        // The page can already be tapped while the last popup is closing. A player who has left it isn't brought back.
        if (_isHomeStandingIn && menus.navigation.GetCurrentScreen() != ScreenType.Home)
        {
            menus.ForgetWayAfterBattle();
            return;
        }
        Commands.ToInitialScreenAfterLoading(inhibitOpeningQuestScreen);
    }

    // Checks follow each other, at once or after their popup was closed.
    private void CheckAccountDeletion(bool isInitialAppLoad, bool isStartOfSession)
    {
        if (!Commands.TryShowRightToBeForgottenFlow(Next)) Next();

        void Next() => CheckWelcome(isInitialAppLoad, isStartOfSession);
    }

    private void CheckWelcome(bool isInitialAppLoad, bool isStartOfSession)
    {
        if (player.WelcomeBackProgression.ReadyToStart())
        {
            Commands.ShowWelcomeBackIntroPopup();
            return;
        }
        if (player.WelcomeBackProgression.ReadyToEnd())
        {
            Commands.ShowWelcomeBackOutroPopup();
            GoToInitialScreen(false);
            return;
        }
        if (Commands.ShowPostTutorialPopupIfNecessary()) return;
        if (isInitialAppLoad) Commands.ShowIfNeededAppStartStatusPopup(Next);
        else Next();

        void Next() => CheckNews(isInitialAppLoad, isStartOfSession);
    }

    private void CheckNews(bool isInitialAppLoad, bool isStartOfSession)
    {
        Commands.ShowAdditionalUnlockSequencesIfNeeded(
            () => Commands.ShowIfNeededInboxItems(() => Commands.ShowIfNeededPendingDrafts(showMessageFirst: true, () => CheckOffers(isInitialAppLoad, isStartOfSession))),
            ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: true, checkForDraftRewards: true);
    }

    /// <summary>Shows a single offer at a time.</summary>
    private void CheckOffers(bool isInitialAppLoad, bool isStartOfSession)
    {
        menus.TutorialStarter.TryTriggerPendingTutorials(out var didForceScreen);
        var isTutorialActive = menus.TutorialStarter.IsAnyTutorialActive();
        // After the tutorial the player still has to be told about his new power level.
        if (isTutorialActive) menus.Announcements.Expect();
        else if (!menus.visualQuery.HasForcedInitialScreenAfterLoading() && !Commands.ShowCampaignUnlockedPopupIfNecessary(() => { }) && !Commands.ShowElderShopUnlockedPopupIfNecessary())
            menus.Announcements.Expect(isStartOfSession, isInitialAppLoad);
        if (didForceScreen) _isAnywhere = true;
        else GoToInitialScreen(isTutorialActive);
    }
}

/// <summary>Removes the menus before a battle.</summary>
public sealed class BattleStrategy(MenuSystems menus) : ILoaderStrategy
{
    public void OnModuleChange() => menus.viewCommandExecutor.UseMainThreadFreezeDetectorInBattleIfNecessary(false);
    public void OnLoaderStartedFadingOut(bool isInitialAppLoad, bool isStartOfSession) => menus.viewCommandExecutor.UseMainThreadFreezeDetectorInBattleIfNecessary(true);
    public void OnLoaderFinishedFadingOut() { }

    public void OnLoaderFinishedFadingIn(IBremDisposable? disposable)
    {
        if (MemoryGameConfigToggles.disposeDisposableInLoaderStrategies) disposable?.Dispose();
        menus.CancelRunningCommands();
        menus.HideAllMenus();
    }
}

/// <summary>Hides all menus in the scenes without a game.</summary>
public sealed class ClosedStrategy(MenuSystems menus) : ILoaderStrategy
{
    public void OnModuleChange() { }
    public void OnLoaderStartedFadingOut(bool isInitialAppLoad, bool isStartOfSession) { }
    public void OnLoaderFinishedFadingOut() { }
    public void OnLoaderFinishedFadingIn(IBremDisposable? disposable)
    {
        FpsStabilizer.GetSingleton().Disable();
        if (MemoryGameConfigToggles.disposeDisposableInLoaderStrategies) disposable?.Dispose();
        menus.HideAllMenus();
    }
}
