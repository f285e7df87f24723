using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The screen on top of a running battle, and the one door to all its other displays.</summary>
public interface IKalnGameHud
{
    /// <summary>The player tapped an ability in the ring.</summary>
    Action<IUnitAbility>? AbilityTapped { get; set; }

    /// <summary>The player confirmed an ability that a unit casts on itself.</summary>
    Action<IUnitAbility>? AbilitySelfCasted { get; set; }
    bool Deploying { get; }
    bool Drafting { get; }

    // Turns: each calls back exactly once, also when the HUD is switched off meanwhile
    void PrepareTurn(IMatchView match, bool isFirstTurn, Action onComplete);
    void StartTurn(IMatchView match, Action onCompleteAction, float delayTime);
    void ForceShowTurnChangedPopup(bool isHumanPlayer);

    /// <inheritdoc cref="IGameModeHud.GetOpponentName"/>
    string? GetOpponentName(EntityId playerId);
    void StartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback);

    /// <returns>Stops the waiting and calls <paramref name="onCancel"/>; none when there was nothing to wait on.</returns>
    Action? CallCallbackInSeconds(Action callback, float seconds, Action? onCancel = null);

    /// <summary>Shows that the match is over.</summary>
    void Finish();

    // Buttons and menus
    void SetEndTurnVisibility(bool isVisible);
    void SetTutorialDialogueElementsVisibility(bool isHidden);
    void SetSettingsButtonVisibility(bool isVisible);
    void SetPermanentSettingsButtonVisibilityNew(bool isVisible);
    void SetSettingsButtonVisibilityNew(bool isVisible);

    /// <summary>Hides the menu's button, or shows it again, without a change to where it may be seen.</summary>
    void TemporarilyChangeSettingsButtonVisibility(bool isVisible);
    void TemporarilyChangeSettingsButtonVisibilityNew(bool isVisible);
    void ShowConnectButtonWhenHidingSettingsButtonNew(bool isVisible);
    void ShowPauseMenu(bool animate);
    void ShowSettingsIfButtonVisible();

    /// <returns>False if the window may close at once.</returns>
    bool AskBeforeClosing(Action giveUpAndClose);

    // The ring of abilities
    void InitAbilitySelectionHud(BoardSelection boardSelection);
    void ShowAbilitySelectionHud(IEntity attacker, IEntity? attackerTile, List<IUnitAbility> usableAbilities);
    void ShowAbilitySelectionHudAndSelect(IEntity attacker, IEntity? attackerTile, List<IUnitAbility> usableAbilities);
    void HideAbilitySelectionHud();
    void SelectAbilityInHud(IUnitAbility ability);

    /// <summary>What the next tap does has changed.</summary>
    void DescribeSelectedAbility() { }
    void FlyoutNoTargetsInRange(IUnitAbility ability);
    void FlyoutReduceAmmo(IUnitAbility ability);

    // Info bars
    void ShowKalnUnitInfoBarHud(IVisualUnitData? unitView);
    void ShowKalnAbilityInfoBarHud(IUnitAbility ability, IVisualUnitData? unitData);
    void ShowDamageInfoBarHud(IEntity defender, IVisualUnitData? defenderView, DamagePredictionResult prediction);
    void ShowMovementTileInfoHud(IEntity? tile, IMatchState state);

    /// <summary>Who could strike on a tile, in words; none where that is not shown now.</summary>
    Func<IEntity, string?>? TellThreat { set { } }
    void HideKalnInfoBarHud();

    /// <summary>Says for a moment that the marks of the enemies' reach are now those of one hero.</summary>
    /// <returns>False while a lesson speaks.</returns>
    bool TellReachOf(string hero) => false;

    /// <summary>Says for a moment that the marks have no numbers, since one enemy is looked at.</summary>
    void TellReachOfEnemy(string enemy, bool doOthersReachFarther) { }

    /// <summary>The pointer rests there: the bar tells of it until something else is asked for, or <see cref="EndGlance"/>.</summary>
    void GlanceAt(IVisualUnitData unit);
    void GlanceAt(IEntity tile, IMatchState state);
    void EndGlance();
    bool IsGlancing { get; }

    // Deployment and drafting
    void UnitDeployment_ShowHud(
        List<IUnitModel> eligibleUnits, GameModeSpecificUnitDeploymentHudOptions gameModeSpecificOptions, IDeploymentHudCallbacks callbacksDelegate);
    void UnitDeployment_HideHud(bool onlyDisableCanvas);

    /// <summary>The board still moves to where it stays during the battle.</summary>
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

    // What the stream reports, for the display of the game mode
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

    /// <summary>Somebody acts, and that is to be seen.</summary>
    void HideTileFlyouts();
}

/// <summary>What a game mode shows of its own when something happens in the battle.</summary>
public interface IGameModeHud
{
    /// <summary>Of the height of an upright window: what it shows over the far end of the board.</summary>
    float CoveredShare => 0;

    /// <summary>In units of the interface: what it shows above a board that lies across.</summary>
    float HeightInWide => 0;

    /// <summary>What is to be done and how near it is, where the conditions of victory do not tell it.</summary>
    string? Objective => null;

    /// <summary>Of somebody who is there and leads the other side. The computer's armies have none.</summary>
    /// <param name="playerId">None before the first turn.</param>
    string? GetOpponentName(EntityId playerId) => null;

    /// <summary>It tells how many rounds are left, so nobody else needs to.</summary>
    bool ShowsRoundsLeft => false;
    void HandleDeadUnit(EntityId unitId) { }
    void HandleDyingUnit(EntityId unitId) { }

    /// <summary>The picture has come to this player's turn; the battle itself can be further.</summary>
    void HandleTurnAnnounced(EntityId playerId) { }
    void HandleStartTurn(bool isHuman, int turns) { }
    void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }

    /// <summary>Has to call <paramref name="continueCallback"/> once, or the battle stands still.</summary>
    void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback);
    void HandleVictoryPointChanged(PlayerId playerId, int currentVictoryPointAmount) { }
    void HandleScoreChanged(
        PlayerId playerId, int totalScore, int addedScore, ScoreEventType scoreEventType, EntityId? source, int? waveIndex, int addedSecondaryScore) { }

    /// <summary>Whoever reads about a unit or a tile needs the room that the mode's own display takes.</summary>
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

    /// <summary>Nobody is to be placed after all: whoever stood on the board does so again.</summary>
    void OnHandCancelled();

    void RemoveAllDeployedUnits();

    /// <summary>Puts all of them where they fit best.</summary>
    void Deploy(List<string> heroes, string? machineOfWar);
    void RemoveUnit(string unitId);

    /// <returns>Whether the battle starts.</returns>
    bool StartBattle(List<string> unitIds);
}
