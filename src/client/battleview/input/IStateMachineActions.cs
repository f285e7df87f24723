using Engine;
using KalnBattle;

namespace KalnClient;

public enum SpawnpointVisibility { Subdued = 0, Normal = 1, Highlighted = 2 }

/// <summary>The actions of the input states on the board, the HUD and the battle.</summary>
public interface IStateMachineActions : IDisposable
{
    IBoardSelection BoardSelection { get; }
    Action<IUnitAbility>? SelectedAbilityChanged { get; set; }
    Action<IUnitAbility>? AbilitySelfCasted { get; set; }
    Action? OnEndTurnButtonTapped { get; set; }

    // Units
    void HighlightSelectableUnits();
    void ShowUsableUnits();
    void HighlightUnit(IEntity unit, IUnitAbility? ability, bool bumpAnimation);
    void SpotlightUnits(IReadOnlyList<EntityId> ids);
    void ShowUnitAsInspected(IEntity unit);

    // Tiles, targets and forecasts
    void ShowMovementTiles(IEntity unit);
    void HideMovementTiles();
    void ShowObscuredTiles(IEntity unit, IEntity? tile);
    void ShowMovementTarget(IEntity unit, IEntity tile, IUnitAbility? ability);
    void ShowMovementSuggestion(IEntity unit, IEntity? suggestedTile, IEntity? target);
    void ShowAttackConfirmation(IEntity attacker, IEntity? target);
    void ShowDeselected(IEntity? unit);
    void ShowAttackTargets(IEntity attacker);
    void ShowPossibleAttackTargets(IEntity attacker, IUnitAbility? ability);
    void HidePossibleAttackTargets();
    void ShowAttackTargets(IEntity unit, IEntity unitTileOrSelectedTile);
    void ShowDamagePredictions(IEntity unit);
    void ShowDamagePredictions(IEntity unit, IEntity selectedAttackerTile);

    /// <param name="chosenTile">The tile that the player has chosen. It is also used for other targets that can be reached from there.</param>
    void ShowDamagePredictions(IEntity unit, IEntity? target, IEntity? suggestedAttackerTile, IEntity? chosenTile = null);

    // The HUD
    void ShowAbilitySelectionHudIfNecessaryAndSelect(IEntity attacker, IEntity? attackerTile);
    void ShowAbilitySelectionHudIfNecessary(IEntity attacker, IEntity? attackerTile);
    void ShowTileInfoHud(IEntity? tile);
    void ShowDamageInfoHud(IEntity attacker, IEntity target, IEntity? attackerTile);
    void ShowUnitInfoBar(IEntity unit);
    void ShowAbilityInfoBar(IUnitAbility ability, IEntity unit);

    /// <summary>Explains that the marked action happens when the finger is lifted.</summary>
    /// <param name="hasTarget">Whether there is a target. Without one nothing happens.</param>
    void ExplainPulling(bool hasTarget = true);
    void ShowSwipeAttackConfirmation(IEntity attacker, IEntity target);
    void HideAttackConfirmations();

    // Deployment and drafting
    void UnitDeployment_ShowHud(IDeploymentHudCallbacks callbacks);
    void UnitDeployment_PlaceUnitOnBoard(string unitId, int column, int row, bool isManual, PlayerId playerId);
    void UnitDeployment_TryRemoveUnitFromBoard(string unitId);
    void UnitDeployment_PutUnitIntoHand(string unitId);
    void UnitDeployment_PlaceMachineOfWarUnitOnBoard(string unitId, bool isManual, PlayerId playerId, MachineOfWarPosition position);
    void UnitDeployment_RemoveAllUnitsFromBoard();
    void UnitDeployment_ClearHand();

    /// <summary>Shows the hero in the player's hand above his tile.</summary>
    void UnitDeployment_ShowInHand(string unitId, AxialCoordinate place);
    void UnitDeployment_HideInHand();
    void UnitDeployment_ShowUnitInfoBarHud(string unitId);
    void UnitDeployment_HideUnitInfoBarHud();
    void UnitDrafting_ShowHud(UnitDraftingInfo info, Action<int> onUnitChosen, Action onReroll);
    void UnitDrafting_UpdateHud(UnitDraftingInfo info);
    void ShowSinglePlayerSpawnPoints();
    void ShowSpawnPoints(TeamWithPlayerIndex player, bool onlyUnused, SpawnpointVisibility visibility);
    void ShowSpawnPoints(TeamWithPlayerIndex? player, SpawnpointVisibility visibility, List<AxialCoordinate> coordinates);
    void HideSpawnPoints(List<AxialCoordinate> coordinates);
    void PickUnit(int unitDraftIndex);
    void RerollPickOption();

    // Selection
    void DeselectUnit();
    void DeselectTile();
    void ShowTileAsInspected(IEntity? tile);
    void ShowThreatening(IEntity unit);
    void ResetInspectedTile();

    /// <summary>Describes a unit or a tile until the player looks elsewhere.</summary>
    /// <param name="entity">Null if the pointer is on nothing that has a description.</param>
    /// <param name="hasMarks">Whether the unit's reach is also marked on the board.</param>
    void Glance(IEntity? entity, bool hasMarks);
    void SelectUnit(IEntity unit);

    /// <param name="target">The target that the unit would attack from there; null if it only moves.</param>
    void SetSelectedTile(IEntity? tile, IEntity? target = null);
    void SelectAbilityInHud(IUnitAbility ability);
    void OnAbilityTapped(IUnitAbility ability);
    void HandleOnEndTurnButtonTapped();

    // Actions of the player
    void MoveUnit(IEntity unit, IEntity tile);
    void Attack(IEntity attacker, IEntity? target);

    void QueueHideEverything();
    void SetLockedTile(IEntity tile);
    void UnlockTile();
    void UnlockTile(IEntity? tile);
    void StartMovingCamera();
    void StopMovingCamera();
    void HideEndTurnButton();
    void ShowEndTurnButton();
    void HighlightAllCurrentPlayerUnitsAsAiTurn();
    void HighlightAllUnitsAndMachinesAsActive();
    void ShowZoneOfTerror(IEntity unit);
    void HideZoneOfTerror();
    void HideAllSpawnPoints();
    void EnablePlayerZoneOfTerror();
    void DisablePlayerZoneOfTerror();
    void TemporarilyHideZoneOfTerror();
    void ShowTemporarilyHiddenZoneOfTerror();
    void ShowAbilityAreaOfEffectIfNecessary(IEntity unit, IEntity? tile);
    void StartMatch();
    void DeployBattleLineup();

    /// <summary>
    /// Shows the forecast of an ability for all units before it is used. For an attack it warns once if the attack would have no effect or hurt the player's own side. Another tap carries it out.
    /// </summary>
    /// <returns>False if the action needs no further question.</returns>
    bool TryAskFirst(IEntity attacker, IEntity target);

    /// <returns>The tile beside the unit at which its chosen ability has to be aimed to hit the unit on the given tile; null if there is none.</returns>
    IEntity? FindTileAgainst(IEntity unit, IEntity? tile);

    /// <summary>Whether the way to the selected tile would cost health. Then lifting the finger there doesn't confirm it yet.</summary>
    bool IsWayHarmful { get; }

    // Messages on the board
    void FlyoutAbilityError(IBrokenTargetingRule rule, IEntity entity);

    /// <summary>Tells why the target can't be attacked from the tile that was chosen.</summary>
    void FlyoutNotFromThere(IBrokenTargetingRule rule, IEntity? target, IEntity tile, bool isOtherMarked);

    /// <summary>Lets the answers to earlier taps go.</summary>
    void EndAnswers();
    void FlyoutDeepstrikeOntoPowerUp(IEntity entity);
    void FlyoutNoActionsLeft(IEntity entity);
    void FlyoutActsByItself(IEntity unit);
    void FlyoutNoTargetsInRange(IEntity entity);

    /// <summary>Shows the message at the icon of the ability.</summary>
    void FlyoutNoTargetsInRange(IUnitAbility ability);
    void FlyoutSelectEnemy(IEntity entity);
    void FlyoutSelectFriend(IEntity entity);
    void FlyoutCannotGo(IEntity tile, CannotGo why);
    void FlyoutEnemyTurn(IEntity? entity);
    void FlyoutCriticalAttack(Vector3 position);
    void FlyoutOverkillAttack(Vector3 position);
    void FlyoutFled(Vector3 position);
    void FlyoutExecuted(Vector3 position);
    void FlyoutMissed(Vector3 position);
    void FlyoutDrunk(Vector3 position);

    /// <summary>Shows the name of an ability that a unit uses.</summary>
    void FlyoutAbility(Vector3 position, string abilityId, bool isActive, Transform? owner = null);
    void FlyoutEffectLevelIncreased(Vector3 position, EffectType effectType, int amount);
    void FlyoutEffectLevelDecreased(Vector3 position, EffectType effectType, int amount);
    void FlyoutHpAndArmorAndShieldChange(
        int healthDamage, int armorDamage, int shieldDamage, Vector3 position, bool wasBlocked, bool wasEvaded, bool wasWoundedBeforeHeal,
        DamageType? armorType = null, bool isFriend = true, Func<Vector3?>? thrown = null);
    void FlyoutResurrectPointToReinforcement(Vector3 position);
    void FlyoutResurrectPoint(Vector3 position);

    void ShowPauseMenuIfButtonVisible();
    void ShowPauseMenu(bool animate);
    void ToggleTileEffect(IEntity tile, EffectType effectType, int turns);
    void EndTurn();
    void SkipToNextWave();

    /// <summary>The position of the entity, or a point far outside the board if it has no view.</summary>
    Vector3 WorldPositionOfEntity(IEntity? entity);
    void HandleReasonNotToStartMatch(GameModeReasonNotToStartMatch reason);
    void HideCurrentTooltip();
    void UnitDeployment_EmptySpawnPointTapped();
    void UnitDeployment_EmptyMachineOfWarPlatformTapped();
    void Cheat_ReinforcementPoints();
    bool IsControllingEnemies();
}
