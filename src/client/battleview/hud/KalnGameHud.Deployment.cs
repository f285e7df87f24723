/*
 * Shows the hud for placing units and the one for choosing drafted units, and fits the camera to
 * the part of the screen they leave free. Showing one fills it, moves the camera and then sets
 * Deploying or Drafting. OnLateFrame reads these flags to move the camera again after the window
 * size has changed, and hiding resets the camera's bottom offset and clears the flag. Both camera
 * methods share the remembered size and frame count. Without a deployment hud, calls meant for it
 * do nothing, or return false or 0.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

// The choice of units before the battle, or during it in some modes
public sealed partial class KalnGameHud
{
    /// <summary>The number of frames that all canvases need to adapt to a new window size.</summary>
    private const int FramesToFollow = 3;

    /// <summary>
    /// The window size that the camera was last adjusted to. OnLateFrame compares it with the
    /// current size.
    /// </summary>
    private Vector2 _shownFor;
    /// <summary>
    /// Rises only in frames where the size differs from _shownFor, and returns to 0 with each
    /// adjustment.
    /// </summary>
    private int _framesAfterChange;

    private UnitDeploymentHud? DeploymentHud => _menuSystems?.BattleMenus.unitDeploymentHud?.Get();

    /// <inheritdoc cref="UnitDeploymentHud.TellHand"/>
    public void TellHand(bool isPlaceMarked) => DeploymentHud?.TellHand(isPlaceMarked);

    public void UnitDeployment_ShowHud(
        List<IUnitModel> eligibleUnits, GameModeSpecificUnitDeploymentHudOptions gameModeSpecificOptions, IDeploymentHudCallbacks callbacksDelegate)
    {
        // Without the hud Deploying stays as it was, so OnLateFrame won't move the camera for a
        // deployment that never opened.
        if (DeploymentHud is not { } deployment) return;
        deployment.SetCallbacks(callbacksDelegate);
        deployment.Show(eligibleUnits, _visualBattleQuery.MinUnitsNeededToStartBattle(), _visualBattleQuery.MaxUnitsPossibleToStartBattle(), gameModeSpecificOptions);
        // Measures how much the hud covers, so it comes after Show.
        ShowBothSides();
        Deploying = true;
        _dangerZoneButton.SetBeforeBattle(true);
        UpdateAutoPlayButtons();
        ShowDeveloperPanel(false);
    }

    /// <summary>Moves the camera so that both sides are visible. It is called again whenever the window gets another shape.</summary>
    private void ShowBothSides()
    {
        (_shownFor, _framesAfterChange) = (Display.Size, 0);
        // The size is already recorded here, so after an early return OnLateFrame doesn't try
        // again until the size changes once more.
        if (_kalnGameViews is not KalnGameViews views || DeploymentHud is not { } deployment) return;
        views.SetDeploymentCameraBottomOffset(CalculateUnitDeploymentScreenHeightPercentage(), scrollToAdjust: true);
        var covered = _gameModeHud?.CoveredShare ?? 0;
        // The banner's height becomes a share of the canvas height before the mode's own share is
        // added: a banner of 100 on a canvas of 2000 with 0.1 covered gives 0.15.
        views.ShowBothSides(deployment.GetCoveredBelow(), BattleStatusHud.BannerHeight / deployment.Canvas.Root.RectTransform.Rect.Height + covered, showsFarEnd: covered > 0);
    }

    protected override void OnLateFrame()
    {
        // Stands before the early return, because the hint must follow IsLed in every frame, not
        // only after a resize.
        _autoPlayHint.SceneObject.SetActive(IsLed);
        // With a new size, the first two frames count to 1 and 2 and return. The third reaches 3
        // and goes on, when the canvases have their final measures.
        if (_shownFor == Display.Size || ++_framesAfterChange < FramesToFollow) return;
        (_shownFor, _framesAfterChange) = (Display.Size, 0);
        if (Deploying) ShowBothSides();
        else if (Drafting) ShowBoardOverDraft();
    }

    public void UnitDeployment_HideHud(bool onlyDisableCanvas)
    {
        _menuSystems?.BattleMenus.unitDeploymentHud?.Try(deployment =>
        {
            // The toggle overrules the caller: if it is on, the hud is hidden completely even when
            // only the canvas should be disabled.
            if (onlyDisableCanvas && !MemoryGameConfigToggles.disableGameObjectsNotCanvases) deployment.DisableCanvas();
            else deployment.Hide();
        });
        // Must run before Deploying is cleared. The check keeps a hide call outside deployment
        // from moving the camera.
        if (Deploying) CameraMovement?.SetBottomOffset(0, scrollToAdjust: true);
        Deploying = false;
        _dangerZoneButton.SetBeforeBattle(false);
        UpdateAutoPlayButtons();
        // Brings back the state that was wanted before UnitDeployment_ShowHud hid the panel.
        ShowDeveloperPanel(_developerPanelWanted);
    }

    public bool IsBoardSettling => CameraMovement?.IsSettling == true;
    public bool UnitDeployment_TryPlaceUnitOnBoard(string unitId, bool isMachineOfWar) => DeploymentHud?.TryMarkUnitAsPlaced(unitId, isMachineOfWar) == true;
    public void UnitDeployment_PutIntoHand(string unitId) => DeploymentHud?.PutUnitIntoHand(unitId);
    public void UnitDeployment_ClearHand() => DeploymentHud?.ClearHand();
    public void UnitDeployment_EmptySpawnPointTapped() => DeploymentHud?.EmptySpawnPointTapped();
    public void UnitDeployment_EmptyMachineOfWarPlatformTapped() => DeploymentHud?.EmptyMachineOfWarPlatformTapped();
    public void UnitDeployment_HideStartButton() => _menuSystems?.BattleMenus.unitDeploymentHud?.Try(deployment => deployment.HideStartButton());

    public void UnitDeployment_HandleReasonNotToStartMatch(GameModeReasonNotToStartMatch reason)
    {
        if (reason == null) return;
        // Only the first matching reason is told, so a missing hero comes before all others. Too
        // few units are mentioned only if a text for that is defined.
        if ((reason.linearHeroEvent?.HeroIdNeeded ?? reason.survival?.HeroIdNeeded) is { } hero)
            Tell(label => KalnLocalization.LinearHeroEvent.LinearHeroEvent_Deployment_HeroMissing(label, hero));
        else if (reason.guildBoss is { WasLastLoadedBattleAcknowledgedByServer: false }) Tell(KalnLocalization.GuildBoss.BattleStartButton_WaitingForLoadBattleCallback);
        else if (reason.campaign?.MissingRequiredUnits is { } missing)
            Tell(label => KalnLocalization.Ui.BattleUnitDeploymentHud_CampaignRequiredUnits(label, missing));
        else if (reason.notEnoughUnits && KalnLocalization.Ui.DeploymentHud_NotEnoughUnits_Flyout_isDefined()) Tell(KalnLocalization.Ui.DeploymentHud_NotEnoughUnits_Flyout);

        void Tell(Action<Localize> fill) => _flyoutManager?.ShowGenericMessage(fill, DeploymentHud!.GetStartMatchButtonFlyoutSource().SceneObject);
    }

    /// <summary>
    /// Get is reached only for an instantiated menu, so asking about visibility doesn't request one
    /// that isn't there yet.
    /// </summary>
    public bool IsUnitDeploymentVisible() => _menuSystems?.BattleMenus.unitDeploymentHud is { } menu && menu.IsInstantiated() && menu.Get()?.IsVisible() == true;
    public float CalculateUnitDeploymentScreenHeightPercentage() => DeploymentHud?.PercentageOfScreenOverlapped() ?? 0;
    public float CalculateUnitDraftScreenHeightPercentage() => _menuSystems?.BattleMenus.unitDraftingHud?.Get()?.PercentageOfScreenOverlapped() ?? 0;

    public void UnitDrafting_ShowHud(UnitDraftingInfo unitDraftingInfo, Action<int> onHandleUnitChosen, Action onUnitPickOptionRerollCallback)
    {
        if (_menuSystems?.BattleMenus.unitDraftingHud?.Get() is not { } drafting) return;
        drafting.Show(unitDraftingInfo, onHandleUnitChosen, onUnitPickOptionRerollCallback, _gameModeSource.Options.DraftingHudCtaText);
        // Needs the height of the filled draft hud, so it follows Show.
        ShowBoardOverDraft();
        Drafting = true;
    }

    /// <summary>Moves the camera so that the whole board is visible above the offered heroes. The choice depends on all units there.</summary>
    private void ShowBoardOverDraft()
    {
        (_shownFor, _framesAfterChange) = (Display.Size, 0);
        // Min and Max below would throw on an empty list, so a board without tiles leaves the
        // camera alone.
        if (CameraMovement == null || _kalnGameViews?.GetAllTiles() is not { Count: > 0 } tiles) return;
        var covered = CalculateUnitDraftScreenHeightPercentage();
        CameraMovement.SetBottomOffset(covered, scrollToAdjust: false);
        // The lowest and highest Z of all tiles are the outermost rows: tiles at Z 0, 4 and 9 give
        // the range 0 to 9.
        CameraMovement.ShowRows(tiles.Min(tile => tile.Position.Z), tiles.Max(tile => tile.Position.Z), covered, CameraMovement.CoveredAbove + (_gameModeHud?.CoveredShare ?? 0));
    }

    public void UnitDrafting_UpdateHud(UnitDraftingInfo unitDraftingInfo) => _menuSystems?.BattleMenus.unitDraftingHud?.Get()?.UpdateOptions(unitDraftingInfo);

    public void UnitDrafting_HideHud()
    {
        _menuSystems?.BattleMenus.unitDraftingHud?.Try(drafting =>
        {
            drafting.Hide();
            // Reads Drafting before it is cleared below, so that only a running draft resets the
            // camera.
            if (Drafting) CameraMovement?.SetBottomOffset(0, scrollToAdjust: true);
        });
        Drafting = false;
    }
}
