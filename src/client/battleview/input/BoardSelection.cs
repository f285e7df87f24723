using KalnBattle;

namespace KalnClient;

public interface IBoardSelection
{
    IEntity? SelectedUnit { get; }

    /// <summary>Where the selection acts from: the unit's main tile, or the one it is to move to.</summary>
    IEntity? SelectedTile { get; }

    /// <summary>Chosen by resting the finger on it.</summary>
    IEntity? LockedTile { get; }

    /// <summary>None stands for the unit's default ability.</summary>
    IUnitAbility? SelectedAbility { get; }

    /// <summary>A mark on a target waits for the tap that confirms it.</summary>
    bool IsTargetMarked { get; }

    /// <summary>The player has been told what speaks against striking this one; another tap does it.</summary>
    IEntity? DoubtedTarget { get; }
}

/// <summary>What the player has selected on the board.</summary>
public sealed class BoardSelection : IBoardSelection
{
    public IEntity? SelectedUnit { get; set; }
    public IEntity? SelectedTile { get; set; }
    public IEntity? LockedTile { get; set; }
    public IUnitAbility? SelectedAbility { get; set; }
    public bool IsTargetMarked { get; set; }
    public IEntity? DoubtedTarget { get; set; }

    /// <summary>The finger is still down, and confirms by being lifted.</summary>
    public bool IsPulled { get; set; }

    /// <summary>The names of friends whom the chosen strike would hurt, too.</summary>
    public IReadOnlyList<string> Endangered { get; set; } = [];
}
