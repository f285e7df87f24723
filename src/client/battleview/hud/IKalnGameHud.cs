using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The screen on top of a running battle. All other displays of the battle are reached through it.</summary>
public interface IKalnGameHud
{
    /// <summary>Called when the player taps an ability in the ring.</summary>
    Action<IUnitAbility>? AbilityTapped { get; set; }

    /// <summary>Called when the player confirms an ability that a unit casts on itself.</summary>
    Action<IUnitAbility>? AbilitySelfCasted { get; set; }
    bool Deploying { get; }
    bool Drafting { get; }

    // Turns: each callback is called exactly once, even if the HUD is switched off meanwhile
    void PrepareTurn(IMatchView match, bool isFirstTurn, Action onComplete);
    void StartTurn(IMatchView match, Action onCompleteAction, float delayTime);
    void ForceShowTurnChangedPopup(bool isHumanPlayer);

    /// <inheritdoc cref="IGameModeHud.GetOpponentName"/>
    string? GetOpponentName(EntityId playerId);
    void StartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback);

    /// <returns>An action that stops the waiting and calls <paramref name="onCancel"/>; null if there was nothing to wait for.</returns>
    Action? CallCallbackInSeconds(Action callback, float seconds, Action? onCancel = null);

    /// <summary>Shows that the match is over.</summary>
    void Finish();

    // Buttons and menus
    void SetEndTurnVisibility(bool isVisible);
    void SetTutorialDialogueElementsVisibility(bool isHidden);
    void SetSettingsButtonVisibility(bool isVisible);
    void SetPermanentSettingsButtonVisibilityNew(bool isVisible);
    void SetSettingsButtonVisibilityNew(bool isVisible);

    /// <summary>Hides the menu's button for a while, or shows it again. The permanent setting stays the same.</summary>
    void TemporarilyChangeSettingsButtonVisibility(bool isVisible);
    void TemporarilyChangeSettingsButtonVisibilityNew(bool isVisible);
    void ShowConnectButtonWhenHidingSettingsButtonNew(bool isVisible);
    void ShowPauseMenu(bool animate);
    void ShowSettingsIfButtonVisible();

    /// <returns>False if the window can be closed at once.</returns>
    bool AskBeforeClosing(Action giveUpAndClose);

    // The ring of abilities
    void InitAbilitySelectionHud(BoardSelection boardSelection);
    void ShowAbilitySelectionHud(IEntity attacker, IEntity? attackerTile, List<IUnitAbility> usableAbilities);
    void ShowAbilitySelectionHudAndSelect(IEntity attacker, IEntity? attackerTile, List<IUnitAbility> usableAbilities);
    void HideAbilitySelectionHud();
    void SelectAbilityInHud(IUnitAbility ability);

    /// <summary>Has to be called when the next tap would do something else.</summary>
    void DescribeSelectedAbility() { }
    void FlyoutNoTargetsInRange(IUnitAbility ability);
    void FlyoutReduceAmmo(IUnitAbility ability);

    // Info bars
    void ShowKalnUnitInfoBarHud(IVisualUnitData? unitView);
    void ShowKalnAbilityInfoBarHud(IUnitAbility ability, IVisualUnitData? unitData);
    void ShowDamageInfoBarHud(IEntity defender, IVisualUnitData? defenderView, DamagePredictionResult prediction);
    void ShowMovementTileInfoHud(IEntity? tile, IMatchState state);

    /// <summary>Describes the enemies who could hit a tile; null while that is not shown.</summary>
    Func<IEntity, string?>? TellThreat { set { } }
    void HideKalnInfoBarHud();

    /// <summary>Says for a moment that the marks now show the enemies' reach for the case that this hero moves.</summary>
    /// <returns>False while a tutorial is speaking.</returns>
    bool TellReachOf(string hero) => false;

    /// <summary>Says for a moment that the marks have no numbers, because they show the reach of a single enemy.</summary>
    void TellReachOfEnemy(string enemy, bool doOthersReachFarther) { }

    /// <summary>Describes the unit below the pointer, until another one is chosen or <see cref="EndGlance"/> is called.</summary>
    void GlanceAt(IVisualUnitData unit);
    void GlanceAt(IEntity tile, IMatchState state);
    void EndGlance();
    bool IsGlancing { get; }

    // Deployment and drafting
    void UnitDeployment_ShowHud(
        List<IUnitModel> eligibleUnits, GameModeSpecificUnitDeploymentHudOptions gameModeSpecificOptions, IDeploymentHudCallbacks callbacksDelegate);
    void UnitDeployment_HideHud(bool onlyDisableCanvas);

    /// <summary>Whether the board is still moving to its place for the battle.</summary>
    bool IsBoardSettling => false;
    bool UnitDeployment_TryPlaceUnitOnBoard(string unitId, bool isMachineOfWar);
    void UnitDeployment_PutIntoHand(string unitId);
    void UnitDeployment_ClearHand();
    void UnitDeployment_EmptySpawnPointTapped();
    void UnitDeployment_EmptyMachineOfWarPlatformTapped();
    void UnitDeployment_HideStartButton();
    void UnitDeployment_HandleReasonNotToStartMatch(GameModeReasonNotToStartMatch reasonNotToStartMatch);
    bool IsUnitDeploymentVisible();
    void UnitDrafting_ShowHud(UnitDraftingInfo unitDraftingInfo, Action<int> onHandleUnitChosen, Action onUnitPickOptionRerollCallback);
    void UnitDrafting_UpdateHud(UnitDraftingInfo unitDraftingInfo);
    void UnitDrafting_HideHud();

    // Events of the battle, for the display of the game mode
    void RegisterDeadUnit(EntityId unitId);
    void HandleDyingUnit(EntityId unitId);
    void HandleUnitHealthChanged(EntityId unitId, int remainingHp);
    void HandleVictoryPointChanged(PlayerId playerId, int currentVictoryPointAmount);
    void HandleScoreChanged(
        PlayerId playerId, int totalScore, int addedScore, ScoreEventType scoreEventType, EntityId? source, int? waveIndex, int addedSecondaryScore);
    void HandleReinforcementPointsChange(int amount);
    void HandleReinforcementShieldsChange();
    void HandleOnUnitAdded(EntityId entityId, bool drafted);
    void HandleOnAbilityVisualsFinished(bool isRootGroup);
    void ShowRarityUp(Rarity rarity);
    void ShowEndBombardment();
}

public interface ITileFlyouts
{
    void ShowTileFlyout(SceneObject? flyoutTemplate, Vector3 worldPosition);

    /// <summary>Hides the texts over tiles, so that they don't cover the actions of units.</summary>
    void HideTileFlyouts();
}

/// <summary>The display of a game mode, which reacts to the events of a battle.</summary>
public interface IGameModeHud
{
    /// <summary>The share of an upright window's height in which the display covers the far end of the board.</summary>
    float CoveredShare => 0;

    /// <summary>The height of the display above the board in a wide window, in units of the interface.</summary>
    float HeightInWide => 0;

    /// <summary>The objective and the progress towards it; null if the conditions of victory describe it.</summary>
    string? Objective => null;

    /// <summary>The name of the opponent; null for armies of the computer.</summary>
    /// <param name="playerId">Has no value before the first turn.</param>
    string? GetOpponentName(EntityId playerId) => null;

    /// <summary>Whether the display shows the rounds that are left, so that no other display has to show them.</summary>
    bool ShowsRoundsLeft => false;
    void HandleDeadUnit(EntityId unitId) { }
    void HandleDyingUnit(EntityId unitId) { }

    /// <summary>Called when the view has reached this player's turn. The battle itself may be further.</summary>
    void HandleTurnAnnounced(EntityId playerId) { }
    void HandleStartTurn(bool isHuman, int turns) { }
    void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }

    /// <summary>Has to call <paramref name="continueCallback"/> once, because the battle waits for it.</summary>
    void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback);
    void HandleVictoryPointChanged(PlayerId playerId, int currentVictoryPointAmount) { }
    void HandleScoreChanged(
        PlayerId playerId, int totalScore, int addedScore, ScoreEventType scoreEventType, EntityId? source, int? waveIndex, int addedSecondaryScore) { }

    /// <summary>Hides or shows the mode's own display, whose space is needed while the player reads about a unit or a tile.</summary>
    void MakeRoom(bool isNeeded) { }
    void HandleShowTileInfoHud() => MakeRoom(true);
    void HandleShowDamageInfoHud() => MakeRoom(true);
    void HandleShowUnitInfoBar() => MakeRoom(true);
    void HandleShowAbilityInfoBar() => MakeRoom(true);
    void HandleHideKalnInfoBarHud() => MakeRoom(false);
    void HandleOnReinforcementPointsChanged(int amount) { }
    void HandleOnReinforcementShieldsChanged() { }
    void HandleOnUnitAdded(EntityId entityId, bool drafted) { }
    void HandleOnAbilityVisualsFinished(bool isRootGroup) { }
}

public interface IDeploymentHudCallbacks
{
    void OnUnitInHand(string? unitId, bool isMachineOfWar);

    /// <summary>Called when the player doesn't place a unit after all. The unit whose place it would have taken returns to the board.</summary>
    void OnHandCancelled();

    void RemoveAllDeployedUnits();

    /// <summary>Places all the given units on the tiles that suit them best.</summary>
    void Deploy(List<string> heroes, string? machineOfWar);
    void RemoveUnit(string unitId);

    /// <returns>Whether the battle starts.</returns>
    bool StartBattle(List<string> unitIds);
}
