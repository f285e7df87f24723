// Stand-ins: they do nothing and call back at once. Whoever writes one of these classes deletes it here.
#nullable disable
using Engine; using KalnBattle; using KalnCore; using KalnMeta; using KalnBattle.AI;
namespace KalnClient;
public partial class StateMachineActions : IStateMachineActions {
public IBoardSelection BoardSelection { get; set; }
public Action<IUnitAbility> SelectedAbilityChanged { get; set; }
public Action<IUnitAbility> AbilitySelfCasted { get; set; }
public Action OnEndTurnButtonTapped { get; set; }
public void HighlightSelectableUnits() { }
public void ShowUsableUnits() { }
public void HighlightUnit(IEntity unit, IUnitAbility ability, bool bumpAnimation) { }
public void SpotlightUnits(IReadOnlyList<EntityId> ids) { }
public void ShowUnitAsInspected(IEntity unit) { }
public void ShowMovementTiles(IEntity unit) { }
public void HideMovementTiles() { }
public void ShowObscuredTiles(IEntity unit, IEntity tile) { }
public void ShowMovementTarget(IEntity unit, IEntity tile, IUnitAbility ability) { }
public void ShowMovementSuggestion(IEntity unit, IEntity suggestedTile, IEntity target) { }
public void ShowAttackConfirmation(IEntity attacker, IEntity target) { }
public void ShowDeselected(IEntity unit) { }
public void ShowAttackTargets(IEntity attacker) { }
public void ShowPossibleAttackTargets(IEntity attacker, IUnitAbility ability) { }
public void HidePossibleAttackTargets() { }
public void ShowAttackTargets(IEntity unit, IEntity unitTileOrSelectedTile) { }
public void ShowDamagePredictions(IEntity unit) { }
public void ShowDamagePredictions(IEntity unit, IEntity selectedAttackerTile) { }
public void ShowDamagePredictions(IEntity unit, IEntity target, IEntity suggestedAttackerTile) { }
public void ShowAbilitySelectionHudIfNecessaryAndSelect(IEntity attacker, IEntity attackerTile) { }
public void ShowAbilitySelectionHudIfNecessary(IEntity attacker, IEntity attackerTile) { }
public void ShowTileInfoHud(IEntity tile) { }
public void ShowDamageInfoHud(IEntity attacker, IEntity target, IEntity attackerTile) { }
public void ShowUnitInfoBar(IEntity unit) { }
public void ShowAbilityInfoBar(IUnitAbility ability, IEntity unit) { }
public void ShowSwipeAttackConfirmation(IEntity attacker, IEntity target) { }
public void HideAttackConfirmations() { }
public void UnitDeployment_ShowHud(IDeploymentHudCallbacks callbacks) { }
public void UnitDeployment_PlaceUnitOnBoard(string unitId, int column, int row, bool isManual, PlayerId playerId) { }
public void UnitDeployment_TryRemoveUnitFromBoard(string unitId) { }
public void UnitDeployment_PutUnitIntoHand(string unitId) { }
public void UnitDeployment_PlaceMachineOfWarUnitOnBoard(string unitId, bool isManual, PlayerId playerId, MachineOfWarPosition position) { }
public void UnitDeployment_RemoveAllUnitsFromBoard() { }
public void UnitDeployment_ClearHand() { }
public void UnitDeployment_ShowUnitInfoBarHud(string unitId) { }
public void UnitDeployment_HideUnitInfoBarHud() { }
public void UnitDrafting_ShowHud(UnitDraftingInfo info, Action<int> onUnitChosen, Action onReroll) { }
public void UnitDrafting_UpdateHud(UnitDraftingInfo info) { }
public void ShowSinglePlayerSpawnPoints() { }
public void ShowSpawnPoints(TeamWithPlayerIndex player, bool onlyUnused, SpawnpointVisibility visibility) { }
public void ShowSpawnPoints(TeamWithPlayerIndex? player, SpawnpointVisibility visibility, List<AxialCoordinate> coordinates) { }
public void HideSpawnPoints(List<AxialCoordinate> coordinates) { }
public void PickUnit(int unitDraftIndex) { }
public void RerollPickOption() { }
public void DeselectUnit() { }
public void DeselectTile() { }
public void ShowTileAsInspected(IEntity tile) { }
public void ResetInspectedTile() { }
public void SelectUnit(IEntity unit) { }
public void SetSelectedTile(IEntity tile) { }
public void SelectAbilityInHud(IUnitAbility ability) { }
public void OnAbilityTapped(IUnitAbility ability) { }
public void HandleOnEndTurnButtonTapped() { }
public void MoveUnit(IEntity unit, IEntity tile) { }
public void Attack(IEntity attacker, IEntity target) { }
public void QueueHideEverything() { }
public void SetLockedTile(IEntity tile) { }
public void UnlockTile() { }
public void UnlockTile(IEntity tile) { }
public void StartMovingCamera() { }
public void StopMovingCamera() { }
public void HideEndTurnButton() { }
public void ShowEndTurnButton() { }
public void HighlightAllCurrentPlayerUnitsAsAiTurn() { }
public void HighlightAllUnitsAndMachinesAsActive() { }
public void ShowZoneOfTerror(IEntity unit) { }
public void HideZoneOfTerror() { }
public void HideAllSpawnPoints() { }
public void EnablePlayerZoneOfTerror() { }
public void DisablePlayerZoneOfTerror() { }
public void TemporarilyHideZoneOfTerror() { }
public void ShowTemporarilyHiddenZoneOfTerror() { }
public void ShowAbilityAreaOfEffectIfNecessary(IEntity unit, IEntity tile) { }
public void StartMatch() { _h.StartMatch(); }
public void DeployBattleLineup() { }
public void FlyoutAbilityError(IBrokenTargetingRule rule, IEntity entity) { }
public void FlyoutDeepstrikeOntoPowerUp(IEntity entity) { }
public void FlyoutNoActionsLeft(IEntity entity) { }
public void FlyoutNoTargetsInRange(IEntity entity) { }
public void FlyoutSelectEnemy(IEntity entity) { }
public void FlyoutEnemyTurn(IEntity entity) { }
public void FlyoutCriticalAttack(Vector3 position) { }
public void FlyoutOverkillAttack(Vector3 position) { }
public void FlyoutFled(Vector3 position) { }
public void FlyoutExecuted(Vector3 position) { }
public void FlyoutMissed(Vector3 position) { }
public void FlyoutEffectLevelIncreased(Vector3 position, EffectType effectType, int amount) { }
public void FlyoutEffectLevelDecreased(Vector3 position, EffectType effectType, int amount) { }
public void FlyoutHpAndArmorAndShieldChange( int healthDamage, int armorDamage, int shieldDamage, Vector3 position, bool wasBlocked, bool wasEvaded, bool wasWoundedBeforeHeal, DamageType? armorType = null) { }
public void FlyoutResurrectPointToReinforcement(Vector3 position) { }
public void FlyoutResurrectPoint(Vector3 position) { }
public void ShowPauseMenuIfButtonVisible() { }
public void ShowPauseMenu(bool animate) { }
public void ToggleTileEffect(IEntity tile, EffectType effectType, int turns) { }
public void EndTurn() { }
public void SkipToNextWave() { }
public Vector3 WorldPositionOfEntity(IEntity entity) { return default; }
public void HandleReasonNotToStartMatch(GameModeReasonNotToStartMatch reason) { }
public void HideCurrentTooltip() { }
public void UnitDeployment_EmptySpawnPointTapped() { }
public void UnitDeployment_EmptyMachineOfWarPlatformTapped() { }
public void Cheat_ReinforcementPoints() { }
public bool IsControllingEnemies() { return default; }
public void Dispose() { } public void Enable() { } public void ExecuteQueue() { }
public StateMachineActions(IKalnGameHud hud, IKalnGameViews views, IVisualBattleQuery q, IMatchState state, IKalnRunner runner, CameraMovement c, BoardSelection b, IMatchView m, BattleConfiguration bc, SpawnPointViewDefinition s1, SpawnPointViewDefinition s2, IStartMatchHandler h, IFlyoutManager f, Effects e, IGameModeSource g, IKalnLogger l, Settings s, ITooltipManager t) { _h = h; } IStartMatchHandler _h;
}
public partial class KalnGameHud : Behaviour, ITileFlyouts, IKalnGameHud {
public Action<IUnitAbility> AbilityTapped { get; set; }
public Action<IUnitAbility> AbilitySelfCasted { get; set; }
public bool Deploying { get; set; }
public bool Drafting { get; set; }
public void PrepareTurn(IMatchView match, bool isFirstTurn, Action onComplete) { onComplete?.Invoke(); }
public void StartTurn(IMatchView match, Action onCompleteAction, float delayTime) { onCompleteAction?.Invoke(); }
public void ForceShowTurnChangedPopup(bool isHumanPlayer) { }
public void StartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) { continueCallback?.Invoke(); }
public Action CallCallbackInSeconds(Action callback, float seconds, Action onCancel = null) { return default; }
public void Finish() { FinishBattleHandler(); }
public void SetEndTurnVisibility(bool isVisible) { }
public void SetTutorialDialogueElementsVisibility(bool isHidden) { }
public void SetSettingsButtonVisibility(bool isVisible) { }
public void SetPermanentSettingsButtonVisibilityNew(bool isVisible) { }
public void SetSettingsButtonVisibilityNew(bool isVisible) { }
public void TemporarilyChangeSettingsButtonVisibility(bool isVisible) { }
public void TemporarilyChangeSettingsButtonVisibilityNew(bool isVisible) { }
public void ShowConnectButtonWhenHidingSettingsButtonNew(bool isVisible) { }
public void ShowPauseMenu(bool animate) { }
public void ShowSettingsIfButtonVisible() { }
public void InitAbilitySelectionHud(BoardSelection boardSelection) { }
public void ShowAbilitySelectionHud(IEntity attacker, IEntity attackerTile, List<IUnitAbility> usableAbilities) { }
public void ShowAbilitySelectionHudAndSelect(IEntity attacker, IEntity attackerTile, List<IUnitAbility> usableAbilities) { }
public void HideAbilitySelectionHud() { }
public void SelectAbilityInHud(IUnitAbility ability) { }
public void FlyoutNoTargetsInRange(IUnitAbility ability) { }
public void FlyoutReduceAmmo(IUnitAbility ability) { }
public void ShowKalnUnitInfoBarHud(IVisualUnitData unitView) { }
public void ShowKalnAbilityInfoBarHud(IUnitAbility ability, IVisualUnitData unitData) { }
public void ShowDamageInfoBarHud(IEntity defender, IVisualUnitData defenderView, DamagePredictionResult prediction) { }
public void ShowMovementTileInfoHud(IEntity tile, IMatchState state) { }
public void HideKalnInfoBarHud() { }
public void UnitDeployment_ShowHud( List<IUnitModel> eligibleUnits, GameModeSpecificUnitDeploymentHudOptions gameModeSpecificOptions, IDeploymentHudCallbacks callbacksDelegate) { }
public void UnitDeployment_HideHud(bool onlyDisableCanvas) { }
public bool UnitDeployment_TryPlaceUnitOnBoard(string unitId, bool isMachineOfWar) { return default; }
public void UnitDeployment_PutIntoHand(string unitId) { }
public void UnitDeployment_ClearHand() { }
public void UnitDeployment_EmptySpawnPointTapped() { }
public void UnitDeployment_EmptyMachineOfWarPlatformTapped() { }
public void UnitDeployment_HideStartButton() { }
public void UnitDeployment_HandleReasonNotToStartMatch(GameModeReasonNotToStartMatch reasonNotToStartMatch) { }
public bool IsUnitDeploymentVisible() { return default; }
public void UnitDrafting_ShowHud(UnitDraftingInfo unitDraftingInfo, Action<int> onHandleUnitChosen, Action onUnitPickOptionRerollCallback) { }
public void UnitDrafting_UpdateHud(UnitDraftingInfo unitDraftingInfo) { }
public void UnitDrafting_HideHud() { }
public void RegisterDeadUnit(EntityId unitId) { }
public void HandleDyingUnit(EntityId unitId) { }
public void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }
public void HandleVictoryPointChanged(PlayerId playerId, int currentVictoryPointAmount) { }
public void HandleScoreChanged( PlayerId playerId, int totalScore, int addedScore, ScoreEventType scoreEventType, EntityId? source, int? waveIndex, int addedSecondaryScore) { }
public void HandleReinforcementPointsChange(int amount) { }
public void HandleReinforcementShieldsChange() { }
public void HandleOnUnitAdded(EntityId entityId, bool drafted) { }
public void HandleOnAbilityVisualsFinished(bool isRootGroup) { }
public void ShowRarityUp(Rarity rarity) { }
public void ShowEndBombardment() { }

public Action BattleEndCloseHandler, BattleSurrenderHandler, FinishBattleHandler, BattleRetryAfterPauseHandler, BattleSpeedChangedHandler; public StateMachineActions StateMachineActions; public Camera MainCamera;
public void SetupBattle(IGameModeSource g, AbilitiesConfiguration a, EffectConfiguration e, DamageConfiguration d) { } public void SetRunner(KalnRunner r) { } public void SetVisualBattleQuery(IVisualBattleQuery q) { } public void Show() { } public void Hide() { } public void StartLevel(IKalnGameViews v, IReplayProvider r) { } public void Prewarm() { } public void SetCheating(bool b) { } public void Clear() { } public void SetupGameModeHud(IGameModeHud h) { }
public void ShowTileFlyout(SceneObject flyoutTemplate, Vector3 worldPosition) { }
}
