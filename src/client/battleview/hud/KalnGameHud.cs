/*
 * Lays buttons, hints and popups over a running battle and passes many of its events on to an
 * optional mode HUD. One object serves battle after battle: once Init has run, SetupBattle,
 * SetRunner, SetVisualBattleQuery and Show have to come before StartLevel, which hands the stored
 * objects to the status, the info bar and the developers' panel. Steps for whose end a caller
 * waits go through RunToEnd, which lists an end action in _waiting. OnDisabled calls the listed
 * actions, so a battle that waits for the HUD goes on when it is switched off, while Clear
 * discards them and drops the references to the battle.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The screen on top of a running battle, which is reused for all battles. Its callbacks are always called: if the HUD is switched off, it ends its animations at once.</summary>
public sealed partial class KalnGameHud : Behaviour, IKalnGameHud, ITileFlyouts, IWidgetOwner
{
    /// <summary>The longest time in seconds for which the numbers of the last attack delay the text of the next turn.</summary>
    private const float LongestReading = 1.2f;

    /// <summary>
    /// The end actions of steps that are still running. An action takes itself out of the list when
    /// it is called, and the success of that removal decides whether the callback runs, so a second
    /// call does nothing.
    /// </summary>
    private readonly List<Action> _waiting = [];
    private KalnRunner _runner = null!;
    private IKalnGameViews _kalnGameViews = null!;
    private IReplayProvider _replayProvider = null!;
    private MenuSystems? _menuSystems;
    private Settings _settings = null!;
    private IFlyoutManager? _flyoutManager;
    private IFeatureUnlocker? _featureUnlocker;
    private IVisualBattleQuery _visualBattleQuery = null!;
    private IGameModeSource _gameModeSource = null!;
    private AbilitiesConfiguration _abilitiesConfiguration = null!;
    private EffectConfiguration _effectConfiguration = null!;
    private DamageConfiguration _damageConfiguration = null!;
    private IGameModeHud? _gameModeHud;
    /// <summary>
    /// Taken from the match when a turn of the player on this device starts, even if the computer
    /// plays it. It keeps its value during the other turns, so the lightning victory count doesn't
    /// move with them.
    /// </summary>
    private int _amountOfTurnsStartedByHumanPlayer;
    /// <summary>
    /// The first flag is set when the exit animation of the lightning victory starts, so that the
    /// animation plays once in a battle. StartLevel resets it.
    /// </summary>
    private bool _isPastLightningVictoryTurns, _developerPanelWanted;
    private KalnGameCheats? _gameCheats;

    public GuiId GuiId => GuiId.GameHud;
    public IWidgetPool? WidgetPool => _menuSystems?.WidgetPool;
    public ITooltipManager? TooltipManager => _menuSystems?.TooltipManager;

    public Action<IUnitAbility>? AbilityTapped { get; set; }
    public Action<IUnitAbility>? AbilitySelfCasted { get; set; }
    public bool Deploying { get; private set; }
    public bool Drafting { get; private set; }

    // The actions of the scene, which are set for each battle
    public Action? FinishBattleHandler { get; set; }
    public Action? BattleEndCloseHandler { get; set; }
    public Action? BattleSurrenderHandler { get; set; }
    public Action? BattleRetryAfterPauseHandler { get; set; }
    public Action? BattleSpeedChangedHandler { get; set; }
    public IStateMachineActions? StateMachineActions { get; set; }
    public Camera? MainCamera { get; set; }
    public CameraMovement? CameraMovement { get; set; }

    /// <summary>Called once, when the HUD has been created.</summary>
    public void Init(MenuSystems menuSystems, IFlyoutManager flyoutManager, Settings settings, IFeatureUnlocker featureUnlocker)
    {
        (_menuSystems, _flyoutManager, _settings, _featureUnlocker) = (menuSystems, flyoutManager, settings, featureUnlocker);
        (_infoBar.Tooltips, _infoBar.Tracking) = (TooltipManager, menuSystems?.GuiTracking);
        _pauseMenu.BackButtonManager = menuSystems?.BackButtonManager;
        _pauseMenu.Init(settings);
    }

    /// <summary>
    /// Has to run before StartLevel, which reads the mode source without a null check. Clear sets
    /// the source back to null, so it is needed again for the next battle.
    /// </summary>
    public void SetupBattle(
        IGameModeSource gameModeSource, AbilitiesConfiguration abilitiesConfiguration, EffectConfiguration effectConfiguration, DamageConfiguration damageConfiguration)
    {
        (_gameModeSource, _abilitiesConfiguration, _effectConfiguration, _damageConfiguration) = (gameModeSource, abilitiesConfiguration, effectConfiguration, damageConfiguration);
        // The unit bar and the ability selection get the same rule here, so that they agree on how
        // ammunition is shown.
        _infoBar.UnitInfoBar.IsAmmunitionLimited = _abilitySelectionHud.IsAmmunitionLimited = gameModeSource.Options.IsAmmunitionLimited;
        _allowPauseMenuDuringTutorials = _featureUnlocker?.ShouldShowConnectButtonInGame() ?? false;
        HideMiscButtons(IsOn(FeatureToggle.BattleUI_HideMiscButtons));
        // Only tutorials offer the way to a game on another device, so it is switched off here.
        (_connectButtonEnabled, _blockPauseMenuInput) = (false, false);
        UpdateButtonsNew();
    }

    /// <summary>
    /// Registers the listeners of the button that Clear unregisters, so the two calls belong
    /// together. StartLevel passes the runner on to the status, the info bar and the developers'
    /// panel, so it must be set by then.
    /// </summary>
    public void SetRunner(KalnRunner runner)
    {
        EndTurnButton.RegisterListeners();
        _runner = runner;
    }

    /// <summary>
    /// Needs Init first, because the flyout manager is handed on here, and has to come before
    /// StartLevel, which gives the query to the status and the info bar.
    /// </summary>
    public void SetVisualBattleQuery(IVisualBattleQuery visualBattleQuery)
    {
        _visualBattleQuery = visualBattleQuery;
        _abilitySelectionHud.Init(
            GetNormalAttackSprite, GetNormalAttackPiercingRatio, GetNormalAttackExtraPiercingRatio, OnAbilitySelected, visualBattleQuery, _flyoutManager);
        // The view is looked up by the unit's id at the moment of the call. If the unit has no
        // view any more, or the level has not started, nothing is explained.
        _abilitySelectionHud.Explain = (sign, unit, ability) =>
        {
            if (_kalnGameViews?.GetActor(unit.Id) is { } view) _infoBar.Explain(sign, ability, view);
        };
    }

    /// <summary>
    /// Belongs before StartLevel: it switches the lightning victory display off, and StartLevel
    /// switches it on again if the mode has one. In the other order the display would stay hidden.
    /// </summary>
    public void Show()
    {
        SceneObject.SetActive(true);
        _menuSystems?.GuiTracking.HandleShowingGui(GuiId);
        // The button gets two questions to ask later: IsAnybodyLeft, which also writes the text of
        // the confirmation, and IsTurnOver, which tells whether the turn may end by itself.
        EndTurnButton.Show(OnEndTurnButtonTapped, IsAnybodyLeft);
        EndTurnButton.IsOver = IsTurnOver;
        _lightningVictory.Container.SetActive(false);
        Deploying = false;
        UpdateAutoPlayButtons();
        PauseButtonOnTop.SceneObject.SetActive(false);
        _pauseMenu.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Resets what the last battle left in the reused widgets, then connects them with the new one.
    /// It relies on the mode source, the runner and the query that the setters have stored.
    /// </summary>
    public void StartLevel(IKalnGameViews gameViews, IReplayProvider replayProvider)
    {
        (_kalnGameViews, _replayProvider, _isPastLightningVictoryTurns, _amountOfTurnsStartedByHumanPlayer) = (gameViews, replayProvider, false, 0);
        _lightningVictory.ExitAnimation.SampleFirstFrameAndStop();
        // Must be decided before the two readers of this state below: UpdateLightningVictory
        // returns at once while the container is inactive, and the status is told whether the
        // corner is taken.
        _lightningVictory.Container.SetActive(_gameModeSource.HasLightningVictory && !IsOn(FeatureToggle.BattleUI_HideMiscButtons));
        _lightningVictory.Turns.Init();
        // No turn has been started yet, so this shows the full number of turns that the mode
        // grants.
        UpdateLightningVictory(0);
        _dangerZoneButton.SetInactive();
        _dangerZoneButton.SetDisabledByConfig(!_gameModeSource.IsDangerZoneAllowed);
        _turnChangedPopupAnimation.SampleFirstFrameAndStop();
        _rarityUpWidget.Init();
        _endBombardmentWidget.Init();
        _prizeAnimation.SampleFirstFrameAndStop();
        // ShowPrize may have turned the menu's button into the way out during the last battle, so
        // it is turned back here.
        MarkWayOut(false);
        UpdateAutoPlayButtons();
        _status.StartBattle(gameViews, _visualBattleQuery, _runner, isCornerTaken: _lightningVictory.Container.ActiveSelf);
        _status.ShowOnlyRound(_gameModeSource.BattleGameMode == GameMode.SyncPVP);
        // The panel outlives a battle once it has been made, so it needs the new runner and views.
        // If it doesn't exist yet, the GameCheats property passes them when it makes it.
        _gameCheats?.Init(_runner, gameViews as KalnGameViews);
        ShowDeveloperPanel(false);
        var (hideBars, hideButtons) = (IsOn(FeatureToggle.BattleUI_HideTopBar), IsOn(FeatureToggle.BattleUI_HideMiscButtons));
        _infoBar.Init(_runner, _abilitiesConfiguration, _effectConfiguration, hideBars, _visualBattleQuery);
        _infoBar.UnitInfoBar.PartTapped = () => _menuSystems?.GuiTracking.HandleInteractedWithGenericGuiElement(GuiId.UnitInfoBar, UnitInfoBarGuiElementId.Icon);
        _infoBar.UnitInfoBar.AmmunitionTapped = () =>
        {
            // The check comes before GameCheats is read, because reading that property creates the
            // panel. The bar doesn't notice the changed ammunition by itself, hence the explicit
            // OnStatsChanged below.
            if (_featureUnlocker?.IsCheatModeEnabled() != true) return;
            GameCheats.ToggleAmmunition();
            _infoBar.UnitInfoBar.OnStatsChanged();
        };
        _status.SceneObject.SetActive(!hideBars);
        // If both are hidden, the panel would be empty.
        _infoBar.Transform.Parent!.SceneObject.SetActive(!hideBars || !hideButtons);
    }

    public void Prewarm() => _abilitySelectionHud.Prewarm();

    public void SetCheating(bool value)
    {
        _developerPanelWanted = value;
        // Otherwise taps would still add effects, without any visible reason.
        if (!value && _gameCheats?.TileEffects is { } effects) effects.Index = 0;
        ShowDeveloperPanel(value);
        // The arrows appear only if somebody listens to them. With cheating on but no
        // MoveArrowTapped handler, both stay off.
        foreach (var side in (ArrowPosition[])[ArrowPosition.Left, ArrowPosition.Right]) OnSetMoveArrowEnabled(side, value && MoveArrowTapped != null);
    }

    public void SetupGameModeHud(IGameModeHud? gameModeHud)
    {
        _gameModeHud = gameModeHud;
        // The camera gets a function for the height and thus can read the current value later. The
        // function holds the parameter instead of the field, so RemoveGameModeHud doesn't turn it
        // into a null access. CameraMovement has to be set before this call, otherwise no room is
        // made.
        if (gameModeHud != null && CameraMovement != null) CameraMovement.MakeRoomForMode(gameModeHud.CoveredShare, () => gameModeHud.HeightInWide);
    }

    public void RemoveGameModeHud() => _gameModeHud = null;
    public bool IsHidden() => !SceneObject.ActiveSelf;
    /// <summary>
    /// Asks IsHidden before switching off, so a second Hide reports no second closing. Switching
    /// off leads to OnDisabled, which ends the running steps and calls their callbacks.
    /// </summary>
    public void Hide()
    {
        if (!IsHidden()) _menuSystems?.GuiTracking.HandleClosingGui(GuiId);
        SceneObject.SetActive(false);
    }

    public void Finish()
    {
        // Hiding comes first, so callbacks that still wait are called before the scene's handler
        // finishes the battle.
        Hide();
        UnitDeployment_HideHud(onlyDisableCanvas: false);
        FinishBattleHandler?.Invoke();
    }

    /// <summary>Forgets the battle, and drops the callbacks of animations that are still running.</summary>
    public void Clear()
    {
        // Emptied first: an end action that is called later no longer finds itself in the list and
        // so calls nothing. Without this, a coroutine of the old battle could still call into it.
        _waiting.Clear();
        EndTurnButton.UnregisterListeners();
        _infoBar.Clear();
        _gameCheats?.Dispose();
        _pauseMenu.Copies.Clear();
        ShowDeveloperPanel(false);
        _status.Clear();
        _abilitySelectionHud.Dispose();
        _menuSystems?.BattleMenus.unitDeploymentHud?.Try(deployment => deployment.Clear());
        (_runner, _gameModeSource, _visualBattleQuery, StateMachineActions, _kalnGameViews, _replayProvider, _gameModeHud, MainCamera, CameraMovement) =
            (null!, null!, null!, null, null!, null!, null, null, null);
        MoveArrowTapped = null;
        // The HUD lives on after the battle, so handlers left here would keep the old scene's
        // objects referenced and could be called during the next battle.
        FinishBattleHandler = BattleEndCloseHandler = BattleSurrenderHandler = BattleRetryAfterPauseHandler = BattleSpeedChangedHandler = null;
    }

    protected override void OnCreated()
    {
        Build();
        SceneObject.SetActive(false);
    }

    protected override void OnDisabled()
    {
        // Loops over a copy, because each end action removes itself from the list. If one callback
        // ends another action early, the later call for that one finds no entry and does nothing.
        foreach (var end in _waiting.ToArray()) end();
    }

    private void ShowDeveloperPanel(bool isShown)
    {
        // Showing goes through the property, which makes the panel if needed. Hiding uses the
        // field, so that a panel nobody has asked for isn't created just to be hidden.
        if (isShown) GameCheats.Show();
        else _gameCheats?.Hide();
    }

    /// <summary>The developers' panel, which is only made for who wants it.</summary>
    private KalnGameCheats GameCheats
    {
        get
        {
            // The panel is requested with isSync, because the line after this block already
            // returns the field that the callback fills.
            if (_gameCheats == null)
                _gameCheatsContainer.Show(KalnGameCheats.Panel, NamingConventions.AssetBundles.CreateUniqueAssetBundleGroup(GuiId), panel =>
                {
                    (_gameCheats = panel.Get<KalnGameCheats>()!).Build();
                    // StartLevel may have passed before the panel was first wanted, so the current
                    // runner and views are given to it here.
                    _gameCheats.Init(_runner, _kalnGameViews as KalnGameViews);
                }, isSync: true);
            return _gameCheats!;
        }
    }

    /// <summary>
    /// False while there are no settings, so nothing is hidden by a toggle before Init.
    /// </summary>
    private bool IsOn(FeatureToggle toggle) => _settings?.IsFeatureToggleEnabled(toggle) ?? false;

    // Turns

    public void PrepareTurn(IMatchView match, bool isFirstTurn, Action onComplete)
    {
        _gameModeHud?.HandleTurnAnnounced(match.CurrentPlayerId);
        _flyoutManager?.EndAnswers();
        // The first turn and turns of the environment get no popup. The callback then comes before
        // this method returns, whereas after a popup it comes later.
        if (isFirstTurn || match.IsCurrentPlayerEnvironment) onComplete?.Invoke();
        // It is also the player's turn when the computer controls his heroes.
        else ShowTurnChangedPopup(match.IsCurrentPlayerHumanControlled || IsPlayedHere(match.CurrentPlayerId), match.IsCurrentPlayerAlliedToHumanPlayer, onComplete, match.CurrentPlayerId);
    }

    /// <summary>
    /// Passes neither a player nor a callback. Despite the name, the option, the toggle and the
    /// missing term that suppress the popup do so here as well.
    /// </summary>
    public void ForceShowTurnChangedPopup(bool isHumanPlayer) => ShowTurnChangedPopup(isHumanPlayer, false, null);
    public string? GetOpponentName(EntityId playerId) => _gameModeHud?.GetOpponentName(playerId);

    public void StartTurn(IMatchView match, Action onCompleteAction, float delayTime)
    {
        // This includes the turns that the computer plays for the player.
        if (match.IsCurrentPlayerHumanControlled || match.CurrentPlayerId == _visualBattleQuery?.PlayerIdOfHumanOnThisDevice())
            _amountOfTurnsStartedByHumanPlayer = match.AmountOfTurnsStartedByCurrentPlayer;
        // Brings back the display of the enemies' reach if the setting wants it. While the
        // computer plays for the player it is restored as not seen; views of another type count as
        // not playing by themselves.
        if (match.IsCurrentPlayerHumanControlled && _settings?.ShowsEnemyReach == true) _dangerZoneButton.Restore(isSeen: _kalnGameViews is not KalnGameViews { IsAutoPlayActive: true });
        EndTurnButton.HandleStartTurn();
        UnitDrafting_HideHud();
        UpdateAutoPlayButtons();
        _gameModeHud?.HandleStartTurn(match.IsCurrentPlayerHumanControlled || IsPlayedHere(match.CurrentPlayerId), match.AmountOfTurnsStartedByCurrentPlayer);
        // Uses the stored number rather than that of the current player, so the count stays the
        // same during an enemy's turn.
        UpdateLightningVictory(_amountOfTurnsStartedByHumanPlayer);
        RunToEnd(Wait(delayTime), onCompleteAction);
    }

    public void StartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback)
    {
        // Without a mode HUD the battle goes on at once. With one, the duty to call
        // continueCallback passes to it.
        if (_gameModeHud == null) continueCallback?.Invoke();
        else _gameModeHud.HandleStartSpawningUnitsOfTurn(playerId, group, continueCallback);
    }

    /// <summary>
    /// Calls one of the two actions later and returns a function to cancel. If the HUD is inactive,
    /// onCancel, or the callback without one, is called at once and null is returned, as there is
    /// nothing left to cancel. If it is switched off during the wait, the same choice applies. A
    /// cancelled wait calls onCancel alone, and nothing if there is none.
    /// </summary>
    public Action? CallCallbackInSeconds(Action callback, float seconds, Action? onCancel = null)
    {
        if (!SceneObject.ActiveInHierarchy)
        {
            (onCancel ?? callback)?.Invoke();
            return null;
        }
        var isCancelled = false;
        // The callback never comes at once, because the caller may still be handling a message.
        var end = RunToEnd(Later(), () =>
        {
            if (isCancelled) onCancel?.Invoke();
            else (SceneObject.ActiveInHierarchy ? callback : onCancel ?? callback)?.Invoke();
        });
        return () =>
        {
            // Has to be set before end(), which calls the end action directly and reads the flag
            // there. After the callback has come, cancelling has no effect, because the action is
            // no longer listed.
            isCancelled = true;
            end();
        };

        IEnumerator Later()
        {
            yield return new WaitSeconds(seconds);
        }
    }

    private void ShowTurnChangedPopup(bool isHumanPlayer, bool isFriendlyPlayer, Action? onComplete, EntityId playerId = default)
    {
        var (term, color) = HudTexts.Turn(playerId, isHumanPlayer, isFriendlyPlayer, _kalnGameViews?.PlayerEntityIdsOfHumansOnThisDevice ?? []);
        // A name is looked up only for an enemy's turn. If there is one, the term changes to the
        // text with a place for the name; otherwise the general term stays.
        var opponent = term == HudTexts.EnemyTurn ? GetOpponentName(playerId) : null;
        if (opponent != null) term = HudTexts.OpponentTurn;
        // If the popup is unwanted, has no text or can't be animated, the callback comes at once
        // and the logic is not paused. The battle waits for this callback, so it must not be
        // dropped here.
        if (!_gameModeSource.Options.ShowTurnChange || IsOn(FeatureToggle.BattleUI_HideTurnChange) || !Terms.Has(term) || !SceneObject.ActiveInHierarchy)
        {
            onComplete?.Invoke();
            return;
        }
        _turnChangedPopupText.Show(term, ("NAME", opponent));
        _turnChangedPopupText.Label.Color = Theme.Color(color);
        _status.PlaceTurnMessage(_turnChangedPopupAnimation.RectTransform, this);
        _turnChangedPlate.Style(isHumanPlayer || isFriendlyPlayer ? "card.own" : "card.enemy");
        // The end action has to release the same objects that are paused here, even if the fields
        // have been set to others by then.
        var (query, views) = (_visualBattleQuery, _kalnGameViews);
        query.SetBattleObscured();
        views?.PauseLogic();
        _status.KeepTurn();
        RunToEnd(PlayAfterNumbers(), () =>
        {
            // The end may come in the middle of the animation, when the HUD is switched off, so
            // the popup is set back to its first frame. The logic runs again before onComplete is
            // called, so the callback doesn't meet a paused battle.
            _turnChangedPopupAnimation.SampleFirstFrameAndStop();
            views?.ContinueLogic();
            query.ResetBattleObscured();
            onComplete?.Invoke();
        });
    }

    /// <summary>Shows the text of the new turn after the last numbers, so that both are read. The numbers stay as long at double speed.</summary>
    private IEnumerator PlayAfterNumbers()
    {
        // Waits frame by frame while damage numbers are visible, for at most 1.2 seconds of
        // reading time. If they vanish after 0.5 seconds, the popup starts then; without numbers
        // the loop is skipped.
        for (var left = LongestReading; left > 0 && _flyoutManager?.IsShowingDamage == true; left -= Clock.ReadingDelta)
        {
            _status.KeepTurn();
            yield return null;
        }
        // Steps the clip by hand, so that it runs as part of this coroutine and its end is also
        // the end of this method.
        var popup = HudClips.Play(_turnChangedPopupAnimation);
        while (popup.MoveNext()) yield return popup.Current;
    }

    /// <summary>
    /// With a delay of zero or less there is no waiting step, and the callback behind it comes as
    /// soon as the coroutine gets that far.
    /// </summary>
    private static IEnumerator Wait(float seconds)
    {
        if (seconds > 0) yield return new WaitSeconds(seconds);
    }

    /// <summary>
    /// Runs the steps and then calls <paramref name="onEnd"/>. The call comes exactly once: after the steps, when the HUD is switched off, or when the returned action is called. It is left out if the battle is forgotten.
    /// </summary>
    private Action RunToEnd(IEnumerator steps, Action onEnd)
    {
        // Declared before the lambda is assigned, because the lambda refers to itself to find its
        // own entry in the list.
        Action? end = null;
        end = () =>
        {
            if (_waiting.Remove(end!)) onEnd?.Invoke();
        };
        // Listed before anything can call it. On an inactive HUD end() runs directly below, and
        // without an entry it would leave out onEnd.
        _waiting.Add(end);
        if (SceneObject.ActiveInHierarchy) Run(Steps());
        else end();
        return end;

        IEnumerator Steps()
        {
            yield return steps;
            // If the action was called early, the coroutine may still arrive here. Its entry is
            // gone by then, so this call has no effect.
            end();
        }
    }

    /// <summary>
    /// Returns a term, a finished text, an empty string to clear the hint, or null, with which the
    /// info bar keeps the hint it shows. The first case that applies wins, so the order is a
    /// ranking: lesson, deployment, inspection, computer play, somebody else's turn, prize, danger,
    /// and last what is left to do.
    /// </summary>
    private string? GetHint()
    {
        // A tutorial that tells what to do next replaces the hint.
        if (Globals.Get()?.tutorialManager?.IsTutorialActive() == true && SceneObject.FindAll<TutorialPopup>().Any(lesson => lesson.PointsAtBoard || lesson.IsConversation)) return "";
        // The strongest team and a board without placeholders come first. Then the pair decides:
        // room and nobody stronger gives Room, room and somebody stronger gives RoomForStronger,
        // no room but somebody stronger gives Stronger. Without a deployment HUD both parts are
        // null, which gives the plain deployment hint.
        if (Deploying) return DeploymentHud?.CanBringStrongest == true ? "UI/BattleHUD_Hint_Deployment_Empty"
            : _kalnGameViews is KalnGameViews views && views.GetPlaceholderUnitViews().Count == 0 ? "UI/BattleHUD_Hint_Deployment_Room"
            : (DeploymentHud?.IsSomebodyLeftBehind, DeploymentHud?.StrongerWaiting) switch
            {
                (true, null) => "UI/BattleHUD_Hint_Deployment_Room",
                (_, null) => "UI/BattleHUD_Hint_Deployment",
                var (hasRoom, stronger) => HudTexts.Get(hasRoom == true ? "UI/BattleHUD_Hint_Deployment_RoomForStronger" : "UI/BattleHUD_Hint_Deployment_Stronger", ("NAME", HudTexts.UnitName(stronger))),
            };
        if (_visualBattleQuery is not { } query || _gameModeSource is not { Options: { OnlyAllowInspection: false } options }) return "UI/BattleHUD_Hint";
        // While the computer still waits before taking over, the text contains the seconds left
        // and so changes as they run down. Afterwards the hint is the prize, or empty if there is
        // none.
        if (_autoPlay.AutoPlayEnabledButton.SceneObject.ActiveSelf) return _kalnGameViews is KalnGameViews { IsComputerWaiting: true } computer ? HudTexts.Get("UI/BattleHUD_Hint_AutoPlay_Soon", ("SECONDS", Numbers.Write(computer.SecondsToTakeBackLeft))) : options.HasPrize ? "UI/BattleHUD_Hint_Prize" : "";
        // This is the moment between the preparation and the first turn.
        if (query.GetCurrentPlayerEntityId() == EntityId.NO_ENTITY) return "";
        // For a player who isn't on this device: an ally gets the general hint, an opponent with a
        // known name is named, and others get the text without a name.
        if (query.GetCurrentPlayerEntityId() is var player && player != query.PlayerIdOfHumanOnThisDevice() && !IsPlayedHere(player))
            return _kalnGameViews.IsPlayerAlliedToHuman(player) ? "UI/BattleHUD_Hint"
                : GetOpponentName(player) is { } opponent ? HudTexts.Get("UI/BattleHUD_Hint_OpponentTurn", ("NAME", opponent)) : "UI/BattleHUD_Hint_OtherTurn";
        if (options.HasPrize) return "UI/BattleHUD_Hint_Prize";
        // A hero in danger whose view is already gone is passed over, and the hints below apply.
        if (_status.InDanger is { } hero && _kalnGameViews.GetActor(hero.Id) is { } view) return TellDanger(hero, view, query);
        // If the tutorial teaches how to end a turn, the hint asks the player to do so. For players with a keyboard the longer hint also names the key for the enemies' reach.
        if (!EndTurnButton.IsVisible || _status.IsAnybodyLeft) return Globals.Get()?.tutorialManager?.TeachesEndOfTurn == true || Terms.ForKeys && !_gameModeSource.IsDangerZoneAllowed ? "UI/BattleHUD_Hint_OwnTurn_Lesson" : "UI/BattleHUD_Hint_OwnTurn";
        // After the last attack the turn usually ends by itself as soon as the attack has been shown.
        return _kalnGameViews is KalnGameViews { IsUpToDate: false } ? null : EndTurnButton.IsEndingByItself ? "UI/BattleHUD_Hint_Ending" : "UI/BattleHUD_Hint_Done";
    }

    /// <summary>Whether the computer leads the heroes, so that only the small buttons of the panel are of use.</summary>
    private bool IsLed => !Deploying && !Drafting && !EndTurnButton.Button.ActiveSelf && _kalnGameViews is KalnGameViews { IsAutoPlayActive: true, IsComputerWaiting: false }
        && _autoPlay.AutoPlayEnabledButton.SceneObject.ActiveSelf;

    /// <summary>The hint tells what threatens the hero. It names harmful ground, because that is mostly covered by the hero on it.</summary>
    private static string TellDanger(IEntity hero, IVisualUnitData view, IVisualBattleQuery query)
    {
        var tile = query.UnitTile(hero)!;
        // A digger nearby is named before other dangers. After that, enemies that threaten the
        // tile outrank harmful ground, which is looked up only if there is no such threat.
        if (query.IsNearDigger(tile, hero)) return HudTexts.Get("UI/BattleHUD_Hint_Digger", ("NAME", HudTexts.UnitName(view)));
        var ground = query.IsThreatened(tile, hero) ? null : query.TellHarmfulGround(tile, hero) ?? HudTexts.Get($"Tiles/{query.FindHarmfulGround(tile, hero)}");
        return ground == null ? HudTexts.Get("UI/BattleHUD_Hint_Danger", ("NAME", HudTexts.UnitName(view))) : HudTexts.Get("UI/BattleHUD_Hint_DangerousGround", ("NAME", HudTexts.UnitName(view)), ("GROUND", ground));
    }

    /// <summary>Whether a unit can still act. If only one is left, the question before the end of the turn names it, since it is easily overlooked.</summary>
    private bool IsAnybodyLeft()
    {
        // Without a query the answer is yes, so the turn doesn't count as finished while nothing
        // is known about the units.
        if (_visualBattleQuery is not { } query) return true;
        var left = query.GetUsableUnitsFor(query.GetCurrentPlayerEntityId());
        // This question has a side effect: it writes the text that the button shows when it asks
        // back. The list pattern fits exactly one unit; with none, several, or one without a view,
        // the general text is used.
        EndTurnButton.InfoPanel!.GetInChildren<TextLabel>(inactive: true)[0].Text = left is [var last] && _kalnGameViews?.GetActor(last.Id) is { } view
            ? HudTexts.Get("UI/BattleHUD_EndTurn_Confirm_One", ("NAME", HudTexts.UnitName(view))) : HudTexts.Get("UI/BattleHUD_EndTurn_Confirm");
        return left.Count > 0;
    }

    /// <summary>Whether the turn can end by itself: nothing is left to do, the view is up to date, and the player is neither reading nor being asked.</summary>
    private bool IsTurnOver() =>
        !_status.IsAnybodyLeft && _infoBar.IsHidden && !_pauseMenu.IsOpen && _menuSystems?.TooltipManager?.IsAnyTooltipOpen() != true && _visualBattleQuery != null
        && _kalnGameViews is KalnGameViews { IsUpToDate: true, IsPaused: false, IsLogicPaused: false, IsAutoPlayActive: false } views && !views.IsBattleOver()
        && Globals.Get()?.tutorialManager is var lessons && lessons?.IsTutorialInSight() != true && lessons?.TeachesEndOfTurn != true;

    /// <summary>
    /// Goes by the player's id instead of who controls the units, so it stays true while the
    /// computer plays for that player. Without views it is false.
    /// </summary>
    private bool IsPlayedHere(EntityId player) => _kalnGameViews?.PlayerEntityIdsOfHumansOnThisDevice.Contains(player) == true;

    // The number of turns that are left for a lightning victory

    public void HandleLightningVictoryTapped(SceneObject anchor)
    {
        // The mode returns null if it has no limit of turns, and then there is no tooltip.
        // Otherwise the number is taken at the tap.
        if (_gameModeSource.GetRemainingTurnsForLightningVictory(_amountOfTurnsStartedByHumanPlayer) is not { } left) return;
        _menuSystems?.TooltipManager?.ShowTitleDescription_InfoInTop(anchor, ArrowPosition.Up, (title, description, info) =>
        {
            KalnLocalization.Ui.BattlePreviewPopup_LightningVictory_TooltipTitle(title);
            description.Term = _gameModeSource.BattleGameMode is GameMode.CampaignEvent or GameMode.LinearHeroEvent
                ? "UI/BattleHUD_Tooltip_LightningVictory_Reward_Event" : "UI/BattleHUD_Tooltip_LightningVictory_Reward";
            KalnLocalization.Ui.BattleHUD_Tooltip_LightningVictory_TurnsLeft(info, left);
        });
    }

    private void UpdateLightningVictory(int startedTurns)
    {
        if (!_lightningVictory.Container.ActiveSelf || _gameModeSource.GetRemainingTurnsForLightningVictory(startedTurns) is not { } left) return;
        // Suppose the mode returns 2, 1 and 0. The first two are written as numbers. The first 0
        // starts the exit animation instead and sets the flag, and later calls take this branch
        // again, so the animation isn't restarted.
        if (left > 0 || _isPastLightningVictoryTurns)
        {
            _lightningVictory.TurnsLeft.Text = left.ToString();
            _lightningVictory.Turns.UpdateYo(left);
            return;
        }
        _lightningVictory.ExitAnimation.Play();
        _isPastLightningVictoryTurns = true;
    }

    // Events of the battle

    public void RegisterDeadUnit(EntityId unitId) => _gameModeHud?.HandleDeadUnit(unitId);
    /// <summary>
    /// This and the similar methods below only pass the event on. Without a mode HUD it is dropped.
    /// </summary>
    public void HandleDyingUnit(EntityId unitId) => _gameModeHud?.HandleDyingUnit(unitId);
    public void HandleUnitHealthChanged(EntityId unitId, int remainingHp) => _gameModeHud?.HandleUnitHealthChanged(unitId, remainingHp);
    public void HandleVictoryPointChanged(PlayerId playerId, int currentVictoryPointAmount) =>
        _gameModeHud?.HandleVictoryPointChanged(playerId, currentVictoryPointAmount);
    public void HandleScoreChanged(
        PlayerId playerId, int totalScore, int addedScore, ScoreEventType scoreEventType, EntityId? source, int? waveIndex, int addedSecondaryScore) =>
        _gameModeHud?.HandleScoreChanged(playerId, totalScore, addedScore, scoreEventType, source, waveIndex, addedSecondaryScore);
    public void HandleReinforcementPointsChange(int amount) => _gameModeHud?.HandleOnReinforcementPointsChanged(amount);
    public void HandleReinforcementShieldsChange() => _gameModeHud?.HandleOnReinforcementShieldsChanged();
    /// <summary>Shows who has called a new enemy, because it may stand among the heroes at once.</summary>
    public void HandleOnUnitAdded(EntityId entityId, bool drafted)
    {
        // The mode HUD hears of the unit first, since the conditions below concern just the flyout
        // and would otherwise cut it off.
        _gameModeHud?.HandleOnUnitAdded(entityId, drafted);
        // The message needs an enemy with a view and a parent that has one too. Units with the
        // Steppable trait are left out.
        if (IsOn(FeatureToggle.BattleUI_HideAllOtherBattleFlyouts) || _kalnGameViews?.GetUnitView(entityId) is not { IsFriend: false } unit || unit.Traits?.Contains(UnitTrait.Steppable) == true || _kalnGameViews.GetUnitView(unit.ParentId) is not { } caller) return;
        // A unit that calls several others is named only once.
        if (_lastCaller.Id == caller.EntityId && Clock.Now - _lastCaller.At < SecondsOfCall) return;
        _lastCaller = (caller.EntityId, Clock.Now);
        var text = HudTexts.Get("UI/BattleFlyout_CalledBy", ("NAME", HudTexts.UnitName(caller)));
        _flyoutManager?.ShowGenericBattleMessage(flyout => flyout.SetRawText(text), unit.Transform.SceneObject);
    }

    /// <summary>
    /// Counted from the last message, not from the last unit. If a caller brings units at 0, 1 and
    /// 2 seconds, the first is announced; one at 3.5 seconds is announced again.
    /// </summary>
    private const float SecondsOfCall = 3;
    private (EntityId Id, double At) _lastCaller;
    public void HandleOnAbilityVisualsFinished(bool isRootGroup) => _gameModeHud?.HandleOnAbilityVisualsFinished(isRootGroup);
    public void ShowRarityUp(Rarity rarity) => _rarityUpWidget.Show(rarity);

    /// <summary>Tells that the prize is won. From now on the menu's button leads out of the battle with it.</summary>
    public void ShowPrize(string term)
    {
        _prizeText.Term = term;
        MarkWayOut(true);
        // A coroutine needs an active HUD. The text and the way out are already set above, so an
        // inactive HUD loses no more than the animation.
        if (ActiveAndEnabled) Run(HudClips.Play(_prizeAnimation));
    }

    public void ShowEndBombardment()
    {
        _endBombardmentWidget.Show();
        SoundPlayer.Instance?.OnBattleEndBombardmentAlert();
        KalnCore.QMLogger.LogDebug("playing end bombardment audio");
    }

    public void HideTileFlyouts()
    {
        // Asks the hints to leave by themselves instead of destroying them. Flyouts without a
        // TileHint are not touched here.
        foreach (var hint in _tileFlyoutsCanvas.GetInChildren<TileHint>()) hint.Leave();
    }

    public void ShowTileFlyout(SceneObject? flyoutTemplate, Vector3 worldPosition)
    {
        if (IsOn(FeatureToggle.BattleUI_HideAllOtherBattleFlyouts) || flyoutTemplate == null || MainCamera == null) return;
        // An earlier text on a neighbouring tile would be covered.
        foreach (var earlier in _tileFlyoutsCanvas.Cast<Transform>().ToArray()) Destroy(earlier.SceneObject);
        var flyout = Clone(flyoutTemplate, _tileFlyoutsCanvas);
        if (flyout.Get<RectTransform>() is not { } place) return;
        // The flyout lives on a flat canvas, so the point in the world is converted with the
        // battle's camera. That is why the method gives up above if no camera is set.
        place.AnchoredPosition = UiUtils.PositionOf3dIn2d(MainCamera, worldPosition, _tileFlyoutsCanvas);
        // Other flyouts are moved so that they fit on the canvas. Those with a TileHint keep the
        // exact position of the tile.
        if (flyout.Get<TileHint>() == null) UiUtils.RestrictRectIntoRect(place, _tileFlyoutsCanvas);
    }
}
