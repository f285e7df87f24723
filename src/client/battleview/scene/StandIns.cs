// Stand-ins: they do nothing and call back at once. Whoever writes one of these classes deletes it here.
#nullable disable
using Engine; using KalnBattle; using KalnCore; using KalnMeta; using KalnBattle.AI;
namespace KalnClient;
public partial class KalnGameHud : Behaviour, ITileFlyouts, IKalnGameHud {
public Action<IUnitAbility> AbilityTapped { get; set; }
public Action<IUnitAbility> AbilitySelfCasted { get; set; }
/// <summary>
/// Setting this or Drafting only stores the value. Nothing is shown or hidden by it, and the owner
/// reads back what was set last.
/// </summary>
public bool Deploying { get; set; }
public bool Drafting { get; set; }
/// <summary>
/// The callback runs inside this call, so the caller's next step happens before PrepareTurn
/// returns. Code after the call must not assume that the turn is still being prepared. Null is
/// accepted, which the compiler doesn't check here because nullable annotations are off.
/// </summary>
public void PrepareTurn(IMatchView match, bool isFirstTurn, Action onComplete) { onComplete?.Invoke(); }
/// <summary>
/// The delay is ignored and the turn goes on at once, again within the call.
/// </summary>
public void StartTurn(IMatchView match, Action onCompleteAction, float delayTime) { onCompleteAction?.Invoke(); }
public void ForceShowTurnChangedPopup(bool isHumanPlayer) { }
/// <summary>
/// Continues at once without waiting for the group's units to appear, so the caller's sequence of
/// the turn doesn't stall here.
/// </summary>
public void StartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) { continueCallback?.Invoke(); }
public Action CallCallbackInSeconds(Action callback, float seconds, Action onCancel = null) { return default; }
/// <summary>
/// Calls the handler without a check for null, so FinishBattleHandler has to be assigned before the
/// battle is finished.
/// </summary>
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
/// <summary>
/// The list of abilities is neither shown nor kept, so this call leads to no AbilityTapped or
/// AbilitySelfCasted.
/// </summary>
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
/// <summary>
/// The answer is false for each unit, which tells the caller that nothing was placed on the board.
/// </summary>
public bool UnitDeployment_TryPlaceUnitOnBoard(string unitId, bool isMachineOfWar) { return default; }
public void UnitDeployment_PutIntoHand(string unitId) { }
public void UnitDeployment_ClearHand() { }
public void UnitDeployment_EmptySpawnPointTapped() { }
public void UnitDeployment_EmptyMachineOfWarPlatformTapped() { }
public void UnitDeployment_HideStartButton() { }
public void UnitDeployment_HandleReasonNotToStartMatch(GameModeReasonNotToStartMatch reasonNotToStartMatch) { }
/// <summary>
/// Stays false even after UnitDeployment_ShowHud, because that method keeps no state.
/// </summary>
public bool IsUnitDeploymentVisible() { return default; }
/// <summary>
/// Neither callback is stored or called, so no choice and no reroll comes from here.
/// </summary>
public void UnitDrafting_ShowHud(UnitDraftingInfo unitDraftingInfo, Action<int> onHandleUnitChosen, Action onUnitPickOptionRerollCallback) { }
public void UnitDrafting_UpdateHud(UnitDraftingInfo unitDraftingInfo) { }
public void UnitDrafting_HideHud() { }
public void RegisterDeadUnit(EntityId unitId) { }
public void HandleDyingUnit(EntityId unitId) { }
public void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }
public void HandleVictoryPointChanged(PlayerId playerId, int currentVictoryPointAmount) { }
/// <summary>
/// The score isn't remembered here. IMatchView.SetScore is the place that stores one for each
/// player.
/// </summary>
public void HandleScoreChanged( PlayerId playerId, int totalScore, int addedScore, ScoreEventType scoreEventType, EntityId? source, int? waveIndex, int addedSecondaryScore) { }
public void HandleReinforcementPointsChange(int amount) { }
public void HandleReinforcementShieldsChange() { }
public void HandleOnUnitAdded(EntityId entityId, bool drafted) { }
public void HandleOnAbilityVisualsFinished(bool isRootGroup) { }
public void ShowRarityUp(Rarity rarity) { }
public void ShowEndBombardment() { }

/// <summary>
/// Plain fields that the owner fills. Finish depends on FinishBattleHandler, so replacing it
/// changes what happens at the end of a battle.
/// </summary>
public Action BattleEndCloseHandler, BattleSurrenderHandler, FinishBattleHandler, BattleRetryAfterPauseHandler, BattleSpeedChangedHandler; public StateMachineActions StateMachineActions; public Camera MainCamera;
/// <summary>
/// None of the arguments are kept, so the order of these calls makes no difference to this class.
/// </summary>
public void SetupBattle(IGameModeSource g, AbilitiesConfiguration a, EffectConfiguration e, DamageConfiguration d) { } public void SetRunner(KalnRunner r) { } public void SetVisualBattleQuery(IVisualBattleQuery q) { } public void Show() { } public void Hide() { } public void StartLevel(IKalnGameViews v, IReplayProvider r) { } public void Prewarm() { } public void SetCheating(bool b) { } public void Clear() { } public void SetupGameModeHud(IGameModeHud h) { }
public void ShowTileFlyout(SceneObject flyoutTemplate, Vector3 worldPosition) { }
}
