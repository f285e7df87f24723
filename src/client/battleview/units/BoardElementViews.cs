using Engine;
using KalnBattle;

namespace KalnClient;

public interface IViewEntity
{
    EntityId Id { get; }
}

/// <summary>The view of a unit, a machine or a tile.</summary>
public interface IBoardElementView : IDisposable
{
    EntityId EntityId { get; }
    Transform? Transform { get; }

    /// <summary>The position in the world.</summary>
    Vector3 Position { get; }

    /// <summary>The tile on which the element is shown.</summary>
    AxialCoordinate VisualPosition { get; }
}

public interface IBaseUnitView : IBoardElementView;

public interface IUnitView;
