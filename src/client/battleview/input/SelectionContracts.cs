using KalnBattle;

namespace KalnClient;

/// <summary>An input state, which decides what the player's touches do. Positions are in pixels of the screen.</summary>
public interface ISelectionState : IBackButtonControlled
{
    void Leave();

    /// <summary>Called before a new touch, because the previous finger may have been lifted outside of the board.</summary>
    void LetGoOfFinger(IEntity? entityHit);
    void OnFingerDownThisFrame(Vector3 position, IEntity? entityHit);
    void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit);
    void OnFingerHeldDown(Vector3 position, IEntity? entityHit);
    void OnMouseScroll();
    void AbilityTapped(IUnitAbility ability);
    void AbilitySelfCasted(IUnitAbility ability);
}

/// <summary>The transitions between the input states. Each hides everything that the old state has shown, and enters the new one.</summary>
public interface IUnitSelectionFsmStateChanger
{
    void WaitForPlayerTurnToVisuallyEnd();
    void NothingSelectedOrWaitForPlayerTurnToVisuallyEnd();
    void NothingSelected_ForbiddenCameraMovement(IEntity? entityHit);
    void NothingSelected_MoveCamera(Vector3 position);
    void NothingSelected_MoveCameraWithScrollWheel();
    void InspectEnemy(IEntity unit);
    void InspectMachine(IEntity machine);
    void InspectTile(IEntity? tile);
    void OwnUnit_DidntMove_DidntAttack_FingerDownFirstTime(IEntity unit);
    void OwnUnit_DidntMove_DidntAttack_UnitSelected(IEntity unit, bool forceStaySelected);
    void OwnUnit_DidntMove_DidntAttack_FingerDownSecondTime(IEntity unit);
    void OwnUnit_Moved_DidntAttack_FingerDownFirstTime(IEntity unit);
    /// <param name="hasJustMoved">Whether the unit has just moved. Then a tap on it doesn't end its selection.</param>
    void OwnUnit_Moved_DidntAttack_UnitSelected(IEntity unit, bool forceStaySelected, bool hasJustMoved = false);
    void OwnUnit_Moved_DidntAttack_FingerDownSecondTime(IEntity unit);
    void OwnUnit_DidntMove_DidAttack_FingerDownFirstTime(IEntity unit);
    void OwnUnit_DidntMove_DidAttack_UnitSelected(IEntity unit, bool forceStaySelected);
    void OwnUnit_DidntMove_DidAttack_FingerDownSecondTime(IEntity unit);
    void OwnUnitWhichDidMoveAndDidAttack(IEntity unit);
    void OwnMachine_HasActionLeft_FingerDownFirstTime(IEntity machine);
    void OwnMachine_HasActionLeft_FingerDownSecondTime(IEntity machine);
    void OwnMachine_HasActionLeft_MachineSelected(IEntity machine);
    void OwnMachine_HasNoActionLeft_MachineSelected(IEntity machine);

    /// <param name="chosenTile">The tile that the player has chosen, whichever target is attacked from there. For a target out of its reach another one is suggested.</param>
    void SuggestMovementTile(IEntity unit, IEntity? target, IEntity? suggestedMovementTile, IEntity? chosenTile = null);
    void SelectMovementTarget(IEntity unit, IEntity tile);
    void Swipe_MovementSuggestion(IEntity unit, IEntity target);
    void Swipe_AttackTargetSelected(IEntity unit, IEntity target);
    void Swipe_MovementTargetSelected(IEntity unit, IEntity tile);
    void StartTurn(bool isCurrentPlayerHumanControlled, bool useSyncPvpEnemyTurnInputState);
    void FinishMatch();
    void StartMatch(bool skipUnitDeployment);
    void AiTurn();
    void AiTurn_ForbiddenCameraMovement();
    void OnlyInspect();
    void OnlyInspect_InspectUnit(IEntity unit);
    void OnlyInspect_InspectTile(IEntity tile);
    void UnitDrafting(
        EntityId playerId, DraftMode draftMode, TeamWithPlayerIndex player, PlayerType playerType, List<int> unitDraftingIndices,
        EntityId selectedSpawnPointId, EntityId originalSpawnPointId);
    void UpdateDraftingState(EntityId playerId, PlayerType playerType, List<int> unitDraftingIndices);
    void InspectUnit_SyncPvp(IEntity unit);
    void InspectMachine_SyncPvp(IEntity machine);

    /// <param name="inspected">The tile that the player is looking at.</param>
    void NothingSelected_SyncPvp(IEntity? inspected = null);
}

/// <summary>The seconds for which a finger has to rest on a tile to lock it, and to unlock it again.</summary>
public sealed class LockTileConfiguration
{
    public float SecondsToLockTile, SecondsToUnlockTile;
}

/// <summary>The reasons why a line-up can't start the battle. Reasons that don't apply are missing.</summary>
public sealed class GameModeReasonNotToStartMatch
{
    public LinearHeroEvent? linearHeroEvent;
    public Survival? survival;
    public Campaign? campaign;
    public GuildBoss? guildBoss;
    public bool notEnoughUnits;

    public sealed class LinearHeroEvent { public string? HeroIdNeeded; }
    public sealed class Survival { public string? HeroIdNeeded; }
    public sealed class Campaign { public List<string> MissingRequiredUnits = []; }
    public sealed class GuildBoss { public bool WasLastLoadedBattleAcknowledgedByServer; }
}
