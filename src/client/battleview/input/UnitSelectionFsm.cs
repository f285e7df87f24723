#nullable disable annotations // nothing may be under the finger
using KalnBattle;

namespace KalnClient;

/// <summary>Turns touches into moves of the player. What a touch does depends on the state.</summary>
public sealed partial class UnitSelectionFsm
{
    /// <summary>None before the first transition.</summary>
    public ISelectionState CurrentState { get; private set; }

    public void HandleMouseButtonDownThisFrame(Vector3 position, IEntity entity) => CurrentState?.OnFingerDownThisFrame(position, entity);
    public void HandleMouseButtonUpThisFrame(Vector3 position, IEntity entityHit, IEntity tileHit) =>
        CurrentState?.OnFingerUpThisFrame(position, entityHit, tileHit);
    public void HandleMouseButtonHeldDown(Vector3 position, IEntity entity) => CurrentState?.OnFingerHeldDown(position, entity);
    public void HandleMouseScroll() => CurrentState?.OnMouseScroll();
}
