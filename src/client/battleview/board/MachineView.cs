#nullable disable annotations
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The view of a machine of war.</summary>
public class MachineView(
    KalnUnitViewPool unitViewPool, IUnitModel unitModel, Camera gameCamera, GameViewSetup gameViewSetup, SoundPlayer soundPlayer, Effects effects,
    float outlineMultiplier, IStateMachineActions actions, IConfirmationCheckmark confirmationCheckmark, IWidgetPool widgetPool, IKalnGameViews views,
    IMatchView matchView, bool isBoss, EntityId parentId, MachineOfWarPosition machineOfWarPosition, bool isPvpEnemyUnit)
    : AUnitView(
        unitViewPool, unitModel, gameCamera, gameViewSetup, soundPlayer, effects, outlineMultiplier, actions, confirmationCheckmark, widgetPool, views,
        matchView, isBoss, parentId, isPvpEnemyUnit)
{
    private protected readonly MachineOfWarPosition _machineOfWarPosition = machineOfWarPosition;

    protected override bool HasHealthBar => false;
    public override bool IsDowned() => IsDead();

    protected override void GetHitInternal(StepMessage step, bool queueUpdate, bool isLastHitFromThisAttack, Vector3? attackerPosition) { }
}

public sealed class MachinePlatformViewDefinition : Behaviour
{
    public SceneObject Collider;
}

/// <summary>The place where a side's machine of war stands.</summary>
public sealed class MachinePlatformView(MachinePlatformViewDefinition model, MachineOfWarPosition position, TeamWithPlayerIndex team, bool canShowSpawnPoint) : IDisposable
{
    private readonly MachinePlatformViewDefinition _model = model;

    public EntityId Id { get; private set; }
    public SceneObject Collider => _model.Collider;
    public MachineOfWarPosition MachineOfWarPosition { get; } = position;
    public TeamWithPlayerIndex Team { get; } = team;
    public bool CanShowSpawnPoint { get; } = canShowSpawnPoint;

    public void Setup(EntityId id) => Id = id;
    public Vector3 GetPosition() => _model.Transform.Position;
    public Quaternion GetRotation() => _model.Transform.Rotation;
    public void ShowSpawnPoint(SceneObject spawnPoint) { }
    public void RemoveSpawnPoint() { }
    public void Dispose() { }
}

/// <summary>A shield around a unit.</summary>
public sealed class ShieldView : Behaviour
{
    public Animator Animator;

    /// <summary>The flag of the unit's controller that holds while the shield is up; may be empty.</summary>
    public string ShieldIdleBlendParameterName = "";

    public void PlayStart() { }
    public void PlayHit() { }
    public void PlayDeath() { }
    public void Dispose() { }
}

/// <summary>Lets the other units shine through the wings of a unit.</summary>
public sealed class UnitWingsView : Behaviour
{
    public void UpdateMaterial(IKalnGameViews views, AUnitView view, Camera camera) { }
}
