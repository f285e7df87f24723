using Engine;
using KalnBattle;

namespace KalnClient;

public interface IReplayProvider
{
    /// <summary>The recording of the battle; null before there is one.</summary>
    Replay? GetRecordedReplay();
    void SaveTempReplayToFile();
}

/// <summary>The options for the view of a unit that comes onto the board.</summary>
public record struct AddUnitOptions(bool IsBoss, bool IsSummoned, IBoardElementView? LookAt, IBoardElementView? LookAwayFrom);

public enum HandleBattleExceptionResult { Handled = 0, NotHandled = 1 }

/// <summary>The views of a battle, with everything that the stream, the input and the visuals of abilities need from them.</summary>
public interface IKalnGameViews : IReplayProvider
{
    /// <summary>The player who is drafting, or else the one whose turn is shown.</summary>
    EntityId CurrentPlayerEntityId { get; }

    /// <inheritdoc cref="MessageExecutionQueue.Playing"/>
    IMessage? Playing { get; }
    GameCamera GameCamera { get; }
    IKalnGameHud Hud { get; }
    SceneObject? FlashVignettePrefab { get; }
    bool IsPlayerFriendOfDeviceOwner(PlayerId playerId);

    // Look-ups, which create no views. If a source is given, a missing view is logged under its name.
    IBoardElementView? GetBoardElementView(EntityId id);
    TileView? GetTileView(EntityId id);
    TileView? GetTileViewAt(int column, int row);
    List<TileView> GetTileViews(UnitPosition position);

    /// <summary>Returns the views of the tiles. IDs without a view are left out.</summary>
    List<TileView> GetTileViews(IReadOnlyList<EntityId> ids);
    List<TileView> GetAllTiles();
    IEntity? GetTileEntityAt(int column, int row);
    bool HasUnitView(EntityId id);

    /// <summary>Whether the message about the new unit has been shown, but its view is not created yet.</summary>
    bool HasPendingUnitView(EntityId id);
    UnitView? GetUnitView(EntityId id, string? sourceIfError = null);
    UnitView? GetUnitViewAt(int column, int row);
    MachineView? GetMachineView(EntityId id, string? sourceIfError = null);

    /// <summary>Returns the view of the unit or the machine with this ID.</summary>
    AUnitView? GetActor(EntityId id, string? sourceIfError = null);
    StepMessage? GetPendingUnitView(EntityId id);
    IReadOnlyCollection<UnitView> GetAllUnitViews();
    IReadOnlyCollection<MachineView> GetAllMachineViews();

    /// <summary>Creates the view of a unit. If this isn't possible, it returns null and calls <paramref name="onFinished"/> with null at once.</summary>
    UnitView? AddUnit(
        EntityId unitEntityId, EntityId playerEntityId, EntityId parentId, List<EntityId> unitFeetTileIds, AddUnitOptions options,
        Action<AUnitView?>? onFinished, out UnitView? unitView);

    /// <inheritdoc cref="AddUnit"/>
    MachineView? AddMachine(
        EntityId unitEntityId, EntityId playerEntityId, TeamId teamId, AddUnitOptions options, Action<AUnitView?>? onFinished, out MachineView? machineView);

    /// <inheritdoc cref="AddUnit"/>
    UnitView? ResurrectUnit(
        EntityId unitEntityId, EntityId playerEntityId, List<EntityId> unitFeetTileIds, bool isSummoned, int aliveMembers,
        Action<AUnitView?>? onFinished, int visualVariant, out UnitView? unitView);

    void AddPlaceholderUnit(string unitId, int column, int row, bool isManual, PlayerId playerId);
    void AddPlaceholderMachine(string unitId, bool isManual, PlayerId playerId, MachineOfWarPosition position);
    MachinePlatformView? GetMachineOfWarPlatform(TeamId teamId);

    /// <summary>Creates a temporary unit, which the caller has to remove.</summary>
    PlaceholderUnitView? AddTemporaryUnit(string unitId, int column, int row, IBoardElementView? lookAt, PlayerId playerId);
    void RemovePlaceholderUnit(string unitId);
    void RemovePlaceholderUnits();
    string? GetPlaceholderUnitAtOrNull(int column, int row);
    string? GetPlaceholderMachineOfWarUnitOrNull();
    List<PlaceholderUnitView> GetPlaceholderUnitViews();

    /// <summary>Shows the unit that the player is about to place. It doesn't count as standing on a tile.</summary>
    /// <param name="place">The place from which the unit was taken.</param>
    void ShowUnitInHand(string unitId, PlayerId playerId, AxialCoordinate place);
    void HideUnitInHand();

    bool IsPlayerHumanControlled(EntityId playerEntityId);
    bool IsInspectOnly { get; }
    bool IsBattleOver();
    bool HideBossHealthInUnitBar { get; }

    /// <summary>0 if no human player uses this device.</summary>
    EntityId FirstPlayerEntityIdOfHumanOnThisDevice { get; }

    /// <summary>There are several where people play against each other on one device.</summary>
    IReadOnlyList<EntityId> PlayerEntityIdsOfHumansOnThisDevice { get; }
    void SpotlightUnit(EntityId unitId);
    void HandleUnitHealthChanged(EntityId unitId, int remainingHp);
    void UpdateFixedArmorScaleValue();

    // Each of the next three methods calls back at once if the board has no such visuals.
    void ShowTreasureBeachWave(GroupMessage group, Action onFinished);
    void ShowRarityCapTransformation(GroupMessage group, Action onFinished);
    void ShowPickUnit(GroupMessage group, Action onFinished);

    bool IsPaused { get; }

    /// <summary>Pauses only new turns of the computer.</summary>
    void PauseLogic();
    void ContinueLogic();

    /// <summary>If the result is NotHandled, the caller throws the exception again.</summary>
    HandleBattleExceptionResult HandleException(Exception e);
    Vector3[] GetBoardCorners();
    Rect GetBoardRect();
    Vector3 GetBoardWorldPoint(Vector2 normalizedPosition, float y = 0, float worldSpaceExpandRect = 0);

    // The entity below the finger, found by the collider that was hit
    IEntity? TileByObject(SceneObject? obj);
    IEntity? MachinePlatformByObject(SceneObject? obj);

    /// <summary>0 without a mouse wheel.</summary>
    int ScrollWheelSpeed { get; }

    // Members that only the playback of the stream needs
    bool UseSyncPvpEnemyTurnInputState { get; }
    bool IsPlayerEnvironment(EntityId playerEntityId);
    bool IsPlayerAlliedToHuman(EntityId playerEntityId);
    bool IsPlayerFriendOfDeviceOwner(PlayerId playerId, TeamId teamId);
    (PlayerId PlayerId, TeamId TeamId, bool IsFriend) GetPlayerInfo(EntityId playerEntityId);
    void AddPlayer(EntityId playerEntityId, PlayerId playerId);
    void AddTile(EntityId tileId, int column, int row, bool isTerritory);
    void AddMachinePlatform(EntityId id, MachineOfWarPosition position);
    void AddPendingUnit(EntityId id, StepMessage addMessage);
    void AddGlobalVisual(AbilityVisualsActions visual);
    void RemoveGlobalVisual(AbilityVisualsActions visual);

    /// <summary>Removes the view. If a newer view has the same ID, that one stays registered.</summary>
    void DisposeUnit(EntityId unitId, UnitView unitView);
    void DisposeMachine(EntityId unitId, MachineView machineView);
}
