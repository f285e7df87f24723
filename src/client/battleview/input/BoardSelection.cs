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

    /// <summary>Waits for the tap that confirms it.</summary>
    IEntity? MarkedTarget { get; }

    /// <summary>The player has seen what would happen to this one and others; another tap does it.</summary>
    IEntity? AskedTarget { get; }

    /// <summary>Something speaks against it, and the player was told.</summary>
    bool IsDoubted { get; }
}

/// <summary>What the player has selected on the board.</summary>
public sealed class BoardSelection : IBoardSelection
{
    public IEntity? SelectedUnit { get; set; }
    public IEntity? SelectedTile { get; set; }
    public IEntity? LockedTile { get; set; }
    public IUnitAbility? SelectedAbility { get; set; }
    public IEntity? MarkedTarget { get; set; }
    public IEntity? AskedTarget { get; set; }
    public bool IsDoubted { get; set; }

    /// <summary>The finger is still down, and confirms by being lifted.</summary>
    public bool IsPulled { get; set; }

    /// <summary>The names of friends whom the chosen strike would hurt, too.</summary>
    public IReadOnlyList<string> Endangered { get; set; } = [];

    /// <summary>The friend whom the chosen ability tells to strike would hurt no enemy.</summary>
    public bool StrikesNobody { get; set; }
}
