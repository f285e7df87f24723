/*
 * Translates touches of scene objects into battle entities and hands them to the selection state
 * machine, which decides what they mean. KalnInputController calls the receiver once it has
 * settled which object was hit. The adapter looks that object up in the views, lets the battle
 * query choose the entity that reacts, and forwards the result without keeping any state between
 * calls.
 */
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Receives touches of the board with the collider that was hit.</summary>
public interface IMouseInputReceiver
{
    /// <summary>
    /// The position is in screen pixels with Z 0; the object is null when a middle-button drag
    /// begins.
    /// </summary>
    void HandleMouseButtonDownThisFrame(Vector3 position, SceneObject? obj);
    void HandleMouseButtonUpThisFrame(Vector3 position, SceneObject? obj);
    /// <summary>
    /// After a quick drag this can come in the same frame as the release, just before it.
    /// </summary>
    void HandleMouseButtonHeldDown(Vector3 position, SceneObject? obj);
    void HandleMouseScroll();

    /// <summary>Called when a mouse without pressed buttons has come to rest.</summary>
    void HandlePointerRest(SceneObject? obj) { }
}

/// <summary>Finds the entity behind each collider for the input states.</summary>
public sealed class InputEntityAdapter(IKalnGameViews views, UnitSelectionFsm selectionFsm, IVisualBattleQuery visualBattleQuery) : IMouseInputReceiver
{
    private readonly IKalnGameViews _kalnGameViews = views;
    private readonly UnitSelectionFsm _selectionFsm = selectionFsm;
    private readonly IVisualBattleQuery _visualBattleQuery = visualBattleQuery;

    public void HandleMouseButtonDownThisFrame(Vector3 position, SceneObject? obj) =>
        _selectionFsm.HandleMouseButtonDownThisFrame(position, GetEntityAtObject(obj));

    /// <summary>
    /// The entity may be a unit standing on the tile, so the tile itself is passed as well.
    /// </summary>
    public void HandleMouseButtonUpThisFrame(Vector3 position, SceneObject? obj) =>
        _selectionFsm.HandleMouseButtonUpThisFrame(position, GetEntityAtObject(obj), GetTileAtObject(obj));

    public void HandleMouseButtonHeldDown(Vector3 position, SceneObject? obj) => _selectionFsm.HandleMouseButtonHeldDown(position, GetEntityAtObject(obj));

    public void HandleMouseScroll()
    {
        if (_kalnGameViews.ScrollWheelSpeed != 0) _selectionFsm.HandleMouseScroll();
    }

    public void HandlePointerRest(SceneObject? obj) => _selectionFsm.HandlePointerRest(GetEntityAtObject(obj));

    /// <summary>
    /// A platform is looked up only if the object belongs to no tile.
    /// </summary>
    private IEntity? GetEntityAtObject(SceneObject? obj) =>
        _visualBattleQuery.ClickableEntity(_kalnGameViews.TileByObject(obj) ?? _kalnGameViews.MachinePlatformByObject(obj));

    private IEntity? GetTileAtObject(SceneObject? obj) => _kalnGameViews.TileByObject(obj);
}
