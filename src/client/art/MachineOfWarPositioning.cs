using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Marks the place of a machine of war in the land around a board.</summary>
public sealed class MachineOfWarPositioning : Behaviour
{
    public MachineOfWarPosition position;

    public MachineOfWarPosition Position => position;
    public Vector3 WorldPosition => Transform.Position;
}
