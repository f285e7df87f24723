using Art;
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>What a part of the game needs around the way to one of its scenes.</summary>
public interface ILoaderStrategy
{
    /// <summary>A scene of another part is about to be loaded.</summary>
    void OnModuleChange();

    /// <summary>The new scene is there, and the loading screen begins to go.</summary>
    void OnLoaderStartedFadingOut(bool isInitialAppLoad, bool isStartOfSession);
    void OnLoaderFinishedFadingOut();

    /// <summary>The loading screen covers everything.</summary>
    /// <param name="disposable">What the old scene leaves behind.</param>
    void OnLoaderFinishedFadingIn(IBremDisposable? disposable);
}

public sealed partial class MenuSystems
{
    /// <summary>The player has gone somewhere else than the last battle was to lead to.</summary>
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
        // What was open in the battle goes with its scene.
        if (disposable != null) menus.GuiTracking.HandleClosingGui(GuiId.Everything);
        (disposable as KalnMainView)?.Initialization.OnLoadToMeta();
    }

    /// <summary>Most go to the campaign next.</summary>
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
        // Something has to be seen behind a popup that keeps the others waiting.
        if (_isAnywhere) return;
        Commands.ToHome(false);
        _isHomeStandingIn = true;
    }

    private void GoToInitialScreen(bool inhibitOpeningQuestScreen)
    {
        _isAnywhere = true;
        // While the last popup closes its page can be tapped already, and whoever has gone on from there is not fetched back.
        if (_isHomeStandingIn && menus.navigation.GetCurrentScreen() != ScreenType.Home)
        {
            menus.ForgetWayAfterBattle();
            return;
        }
        Commands.ToInitialScreenAfterLoading(inhibitOpeningQuestScreen);
    }

    // Each check goes on with the next one, at once or when its popup has closed.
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

    /// <summary>One of them at a time.</summary>
    private void CheckOffers(bool isInitialAppLoad, bool isStartOfSession)
    {
        menus.TutorialStarter.TryTriggerPendingTutorials(out var didForceScreen);
        var isTutorialActive = menus.TutorialStarter.IsAnyTutorialActive();
        // Whoever leaves the lesson still has to hear of a power level that waits.
        if (isTutorialActive) menus.Announcements.Expect();
        else if (!menus.visualQuery.HasForcedInitialScreenAfterLoading() && !Commands.ShowCampaignUnlockedPopupIfNecessary(() => { }) && !Commands.ShowElderShopUnlockedPopupIfNecessary())
            menus.Announcements.Expect(isStartOfSession, isInitialAppLoad);
        if (didForceScreen) _isAnywhere = true;
        else GoToInitialScreen(isTutorialActive);
    }
}

/// <summary>Clears the menus away before a battle.</summary>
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

/// <summary>Where nothing can be played, nothing of the menus is seen.</summary>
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
