using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Buttons, and the menu that pauses the battle
public sealed partial class KalnGameHud
{
    // There are two sets of rules for the button that opens the menu. The newer one can keep the menu available during tutorials.
    private bool _allowPauseMenuDuringTutorials, _blockPauseMenuInput;
    private bool _permanentSettingsButtonVisibilityNew = true, _settingsButtonVisibility = true, _permanentSettingsButtonVisibility = true,
        _temporarySettingsButtonVisibility = true, _connectButtonEnabled;

    public void SetEndTurnVisibility(bool isVisible) => EndTurnButton.SetVisible(isVisible);
    public void OnEndTurnButtonTapped() => StateMachineActions?.HandleOnEndTurnButtonTapped();

    /// <summary>Sets whether the buttons can be pressed. They stay visible.</summary>
    public void SetInteractable(bool isInteractable) => SceneObject.GetOrAddComponent<CanvasGroup>().Interactable = isInteractable;

    /// <summary>Lets the button to end the turn jump, because nothing else is left to do.</summary>
    public void SetChangeTurnReminderVisibility(bool isVisible)
    {
        var button = EndTurnButton.Button;
        if (isVisible) button.GetOrAddComponent<UIPunchAnimation>().Trigger();
    }

    /// <summary>Does nothing, because the battle's statistics are in the developers' menu.</summary>
    public void ToggleGameStats() { }

    /// <summary>Does nothing, because deaths are reported by <see cref="RegisterDeadUnit"/>.</summary>
    public void UnitDied() { }

    /// <summary>Leads developers to the previous or the next battle.</summary>
    public Action<ArrowPosition>? MoveArrowTapped { get; set; }

    public void OnSetMoveArrowEnabled(ArrowPosition direction, bool enabled)
    {
        if (direction == ArrowPosition.Left) _moveArrowLeft.SetActive(enabled);
        else if (direction == ArrowPosition.Right) _moveArrowRight.SetActive(enabled);
    }

    public void HandleOnZoneOfTerrorToggle(bool isActive)
    {
        if (_settings != null) _settings.ShowsEnemyReach = isActive;
        if (isActive) StateMachineActions?.EnablePlayerZoneOfTerror();
        else StateMachineActions?.DisablePlayerZoneOfTerror();
    }

    public bool TellReachOf(string hero)
    {
        if (Globals.Get()?.tutorialManager?.IsTutorialInSight() == true) return false;
        _dangerZoneButton.Say(HudTexts.Get("UI/BattleHUD_DangerZoneOfHero", ("NAME", hero)));
        return true;
    }

    public void TellReachOfEnemy(string enemy, bool doOthersReachFarther) =>
        _dangerZoneButton.Say(HudTexts.Get(doOthersReachFarther ? "UI/BattleHUD_DangerZoneOfEnemy" : "UI/BattleHUD_DangerZoneOfEnemy_Alone", ("NAME", enemy)));

    public void SetTutorialDialogueElementsVisibility(bool isHidden)
    {
        EndTurnButton.SetForcedHidden(isHidden);
        _dangerZoneButton.SetDisabledByTutorial(isHidden);
    }

    /// <summary>Hides all buttons that don't belong to a unit.</summary>
    public void HideMiscButtons(bool isHidden)
    {
        SetTutorialDialogueElementsVisibility(isHidden);
        SetPermanentSettingsButtonVisibilityNew(!isHidden);
        SetSettingsButtonVisibility(!isHidden);
    }

    public void SetSettingsButtonVisibility(bool isVisible)
    {
        if (_allowPauseMenuDuringTutorials) return;
        _permanentSettingsButtonVisibility = isVisible;
        SettingsButton.SceneObject.SetActive(isVisible);
    }

    public void TemporarilyChangeSettingsButtonVisibility(bool isVisible)
    {
        if (!_allowPauseMenuDuringTutorials && _permanentSettingsButtonVisibility) SettingsButton.SceneObject.SetActive(isVisible);
    }

    public void TemporarilyChangeSettingsButtonVisibilityNew(bool isVisible) => ChangeNew(ref _temporarySettingsButtonVisibility, isVisible);

    public void SetPermanentSettingsButtonVisibilityNew(bool isVisible) => ChangeNew(ref _permanentSettingsButtonVisibilityNew, isVisible);
    public void ShowConnectButtonWhenHidingSettingsButtonNew(bool isVisible) => ChangeNew(ref _connectButtonEnabled, isVisible);

    public void SetSettingsButtonVisibilityNew(bool isVisible)
    {
        if (_allowPauseMenuDuringTutorials && isVisible) _temporarySettingsButtonVisibility = true;
        ChangeNew(ref _settingsButtonVisibility, isVisible);
    }

    public void SetBlockPauseMenuInput() => _blockPauseMenuInput = true;

    public void ShowSettingsIfButtonVisible()
    {
        // In live matches the mode's own display has the button for the menu.
        if (SettingsButton.SceneObject.ActiveSelf || PauseButtonOnTop.SceneObject.ActiveSelf || _gameModeSource is { Options.ShowSyncPvpPauseGameMenu: true }) ShowPauseMenu(animate: true);
    }

    public bool AskBeforeClosing(Action giveUpAndClose)
    {
        // Developers' battles change no progress, so there is nothing to ask.
        if (!Loader.Started()) return false;
        if (!_pauseMenu.IsOpen) ShowPauseMenu(animate: true);
        return _pauseMenu.AskBeforeClosing(giveUpAndClose, _menuSystems?.Player.BattleReconciliationProgression.IsBattleOpen == true);
    }

    public void ShowPauseMenu(bool animate)
    {
        if (_blockPauseMenuInput || _kalnGameViews is not KalnGameViews views) return;
        var pauses = _gameModeSource.Options.PauseGameWhenOpeningPauseMenu;
        if (pauses && views.IsPaused) return;
        if (pauses) views.Pause();
        var hasStarted = _visualBattleQuery.IsBattleStarted();
        // A spectator has nothing to lose.
        var isPlayed = !_gameModeSource.Options.OnlyAllowInspection;
        var isPaid = isPlayed && (hasStarted || _gameModeSource.Options.IsPaidWhenLoaded);
        // The battle may be over while the last attack, or the message that the opponent has left, is still shown.
        var isDecided = _gameModeSource.KnownEnd != null || _runner.Match.GetState().IsMatchFinished();
        _pauseMenu.Copies.Init(BuildSettings.Current.showCopyReplayButtonInPauseMenu);
        _pauseMenu.Copies.Show(_runner.Match.GetState(), _replayProvider);
        _pauseMenu.Show(
            _gameModeSource.Options.ShowSyncPvpPauseGameMenu,
            onClose: () =>
            {
                if (pauses) views.Continue();
            },
            onRetry: hasStarted && !isDecided && _gameModeSource.IsRetryFromPauseMenuEnabled && _gameModeSource.GetRetryCost() >= 0 ? BattleRetryAfterPauseHandler : null,
            retryCost: _gameModeSource.GetRetryCost() is > 0 and var cost ? Cost.Energy(cost, _gameModeSource.CanRetryConsideringCostsAndOtherRequirements) : null,
            onSurrender: !isDecided && _gameModeSource.IsSurrenderFromPauseMenuEnabled ? BattleSurrenderHandler : null,
            onSpeed: _speedButton.SceneObject.ActiveSelf ? OnSpeedPressed : null,
            // A player with a game on another device wants to continue it rather than start a new one.
            onConnect: _connectButtonEnabled && _menuSystems?.Services is { HasAccounts: true } ? _menuSystems.viewCommandExecutor.ShowSettings : null,
            losesBattle: isPaid || isPlayed && _gameModeSource.IsSurrenderTreatedAsDefeat,
            warning: isPaid ? _gameModeSource.Options.SurrenderWarning : null,
            hasPrize: hasStarted && _gameModeSource.Options.HasPrize, isPlayed, _gameModeSource.IsDangerZoneAllowed, animate);
    }

    public void ClosePauseMenu()
    {
        if (_pauseMenu.IsOpen) _pauseMenu.OnContinue();
    }

    public void OnEnableAutoPlayPressed() => SetAutoPlay(true);
    public void OnDisableAutoPlayPressed() => SetAutoPlay(false);

    /// <summary>Switches to the next faster speed, or from the fastest to the slowest.</summary>
    public void OnSpeedPressed()
    {
        _settings.SetGameSpeed(SettingTile.Next(_settings.GetGameSpeed()));
        BattleSpeedChangedHandler?.Invoke();
        UpdateSpeedButton();
    }

    /// <summary>The button that a letter presses; null for all others.</summary>
    internal Button? FindButton(Key letter) => letter switch
    {
        Key.A => _autoPlay.AutoPlayEnabledButton.ActiveAndEnabled ? _autoPlay.AutoPlayEnabledButton : _autoPlay.AutoPlayDisabledButton,
        Key.R => _dangerZoneButton.Get<Button>(),
        Key.T => EndTurnButton.Button.Get<Button>(),
        _ => null,
    };

    private void SetAutoPlay(bool isOn)
    {
        (_kalnGameViews as KalnGameViews)?.SetAutoPlayEnabled(isOn, isPressed: true);
        UpdateAutoPlayButtons();
    }

    public void UpdateAutoPlayButtons()
    {
        // Spectators can't let the computer play. If it is switched on during the preparation, it plays from the first turn on.
        var isAllowed = _kalnGameViews != null && _featureUnlocker?.IsFeatureToggleEnabled(FeatureToggle.AutoPlay) == true
            && _gameModeSource is not { Options.OnlyAllowInspection: true };
        var isOn = _kalnGameViews is KalnGameViews { IsAutoPlayActive: true };
        _autoPlay.AutoPlayDisabledButton.SceneObject.SetActive(isAllowed && !isOn);
        _autoPlay.AutoPlayEnabledButton.SceneObject.SetActive(isAllowed && isOn);
        UpdateSpeedButton();
    }

    private void UpdateSpeedButton()
    {
        // The button is hidden if the mode sets the speed itself. In developers' battles it need not be unlocked.
        _speedButton.SceneObject.SetActive(_settings != null && _gameModeSource is { CustomSpeed: null } && (!Loader.Started() || _featureUnlocker?.HasUnlockedBattleSpeed() != false));
        // Without the speed button the others move up.
        var next = _speedButton.SceneObject.ActiveSelf ? 2 : 1;
        _autoPlay.AutoPlayDisabledButton.RectTransform.AnchoredPosition = _autoPlay.AutoPlayEnabledButton.RectTransform.AnchoredPosition = PlaceOf(next);
        _dangerZoneButton.RectTransform.AnchoredPosition = PlaceOf(next + 1);
        if (_settings == null) return;
        _speedText.Text = string.Create(Numbers.Format, $"x{_settings.GetGameSpeedValue()}");
        // A frame marks the buttons that are switched on, as for the enemies' reach.
        _isFaster.SetActive(_settings.GetGameSpeed() != BattleSpeed.Normal);
    }

    private void ChangeNew(ref bool flag, bool value)
    {
        if (!_allowPauseMenuDuringTutorials) return;
        flag = value;
        UpdateButtonsNew();
    }

    private void UpdateButtonsNew()
    {
        if (!_allowPauseMenuDuringTutorials) return;
        var isPossible = _temporarySettingsButtonVisibility && _permanentSettingsButtonVisibilityNew;
        SettingsButton.SceneObject.SetActive(isPossible && _settingsButtonVisibility);
        PauseButtonOnTop.SceneObject.SetActive(isPossible && !_settingsButtonVisibility && _connectButtonEnabled);
    }

    // Info bars. They don't cover the menu's button, so it stays visible.

    public void ShowKalnUnitInfoBarHud(IVisualUnitData? unitView)
    {
        ShowDeveloperPanel(false);
        _infoBar.QueueShow(unitView);
        _gameModeHud?.HandleShowUnitInfoBar();
    }

    public void ShowKalnAbilityInfoBarHud(IUnitAbility ability, IVisualUnitData? unitData)
    {
        ShowDeveloperPanel(false);
        _infoBar.QueueShow(ability, unitData);
        _gameModeHud?.HandleShowAbilityInfoBar();
    }

    public void ShowDamageInfoBarHud(IEntity defender, IVisualUnitData? defenderView, DamagePredictionResult prediction)
    {
        ShowDeveloperPanel(false);
        _infoBar.QueueShow(defenderView);
        _gameModeHud?.HandleShowDamageInfoHud();
    }

    public void ShowMovementTileInfoHud(IEntity? tile, IMatchState state)
    {
        ShowDeveloperPanel(false);
        _infoBar.QueueShow(Describe(tile, state));
        _gameModeHud?.HandleShowTileInfoHud();
    }

    // The mode's own display, such as a boss's health, is not hidden for this, because a mouse always points at something.
    public void GlanceAt(IVisualUnitData unit) => _infoBar.GlanceAt(unit);
    public void GlanceAt(IEntity tile, IMatchState state) => _infoBar.GlanceAt(Describe(tile, state));

    public bool IsGlancing => _infoBar.IsGlance;

    public void EndGlance()
    {
        if (!_infoBar.EndGlance()) _gameModeHud?.HandleHideKalnInfoBarHud();
    }

    public Func<IEntity, string?>? TellThreat { private get; set; }

    private TileInfoBarData Describe(IEntity? tile, IMatchState state)
    {
        var told = DescribeGround(tile!, state);
        if (TellThreat?.Invoke(tile!) is not { } threat) return told;
        // The title of open ground says enough, so its description is left out.
        return told with { LocalizedDescription = told.LocalizedTitle == HudTexts.Get($"Tiles/{TileInfoBarData.PlainGround}") ? threat : $"{threat}\n{told.LocalizedDescription}" };
    }

    /// <summary>Describes the ground, and whoever has announced an attack on it. The player's own side need not be warned.</summary>
    private TileInfoBarData DescribeGround(IEntity tile, IMatchState state)
    {
        var told = TileInfoBarData.Create(tile, state, _visualBattleQuery.GetBoardMinElevation(), _damageConfiguration, _abilitiesConfiguration, _kalnGameViews.GetTileView(tile.Id)!.GetPicture);
        if (tile.IsTerritoryTile())
        {
            var (title, rule) = (HudTexts.Get("UI/BattleHUD_Territory"), HudTexts.Get("UI/BattleHUD_Territory_Description"));
            if (tile.GetComponent<TileComponent>().TerritoryOwnedByPlayerId == EntityId.NO_ENTITY) rule += " " + HudTexts.Get("UI/BattleHUD_Territory_Shield");
            var isPlain = told.LocalizedTitle == HudTexts.Get($"Tiles/{TileInfoBarData.PlainGround}");
            told = told with { TileSprite = Art.IconArt.Get("item", "Flag"), LocalizedTitle = title, LocalizedDescription = isPlain ? rule : $"{rule}\n{told.LocalizedTitle}: {told.LocalizedDescription}" };
        }
        if (tile.IsTemporary()) told = told with { LocalizedDescription = $"{HudTexts.Get("UI/BattleHUD_WayIn")}\n{told.LocalizedDescription}" };
        AUnitView[] aiming = [.. KalnBattle.AI.Threats.GetAiming(state, tile).Select(unit => _kalnGameViews.GetActor(unit.Id)).OfType<AUnitView>()];
        if (aiming.Length == 0) return told;
        var names = ("NAME", string.Join(", ", aiming.Select(HudTexts.UnitName).Distinct()));
        return told with { LocalizedDescription = aiming.All(static it => it.IsFriend) ? HudTexts.Get("UI/BattleHUD_AimsHere_Own", names) : $"{HudTexts.Get("UI/BattleHUD_AimsHere", names)}\n{told.LocalizedDescription}" };
    }

    public void HideKalnInfoBarHud()
    {
        _infoBar.QueueHide();
        ShowDeveloperPanel(_developerPanelWanted && !Deploying);
        _gameModeHud?.HandleHideKalnInfoBarHud();
    }
}
