using KalnBattle;

namespace KalnClient;

public interface IBoardSelection
{
    IEntity? SelectedUnit { get; }

    /// <summary>The unit that was selected last and the turn of its player, which are kept after the selection ends.</summary>
    (EntityId Unit, int Turn)? LastUnit { get; }

    /// <summary>The tile from which the selected unit acts: its main tile, or the one to which it will move.</summary>
    IEntity? SelectedTile { get; }

    /// <summary>A tile that was chosen by a long touch.</summary>
    IEntity? LockedTile { get; }

    /// <summary>The selected ability; null for the unit's default one.</summary>
    IUnitAbility? SelectedAbility { get; }

    /// <summary>The target for which the player has seen a forecast. Another tap on it carries out the action.</summary>
    IEntity? AskedTarget { get; }

    /// <summary>The target that waits for a confirming tap.</summary>
    IEntity? MarkedTarget { get; }

    /// <summary>The enemy who was chosen by a key, but can't be attacked by the selected unit, and the reason.</summary>
    (IEntity Enemy, string Why)? Unreachable { get; }
}

/// <summary>The player's selection on the board.</summary>
public sealed class BoardSelection : IBoardSelection
{
    public IEntity? SelectedUnit { get; set; }
    public (EntityId Unit, int Turn)? LastUnit { get; set; }
    public IEntity? SelectedTile { get; set; }
    public IEntity? LockedTile { get; set; }
    public IUnitAbility? SelectedAbility { get; set; }

    public IEntity? MarkedTarget { get; set; }

    public IEntity? AskedTarget { get; set; }
    public (IEntity Enemy, string Why)? Unreachable { get; set; }

    /// <summary>Whether the player was warned about the asked target.</summary>
    public bool IsDoubted { get; set; }

    /// <summary>Whether the marked target will be attacked from another tile than the one that was chosen before.</summary>
    public bool IsElsewhere { get; set; }

    /// <summary>Whether the player is dragging. Then lifting the finger confirms the action.</summary>
    public bool IsPulled { get; set; }

    /// <summary>The warning about the selected tile; null without one.</summary>
    public string? Danger { get; set; }

    /// <summary>Whether <see cref="Order"/> has a warning only because of the ground.</summary>
    public bool IsOrderFromDanger { get; set; }

    /// <summary>The ground's effect on the unit at the selected tile, such as fire; null without one.</summary>
    public string? Ground { get; set; }

    /// <summary>What remains of a marksman's shot at the unit when it has moved to the selected tile; null if no marksman aims at it.</summary>
    public string? Shot { get; set; }

    /// <summary>The warning about the shown attack; null without one.</summary>
    public string? Warning { get; set; }

    /// <summary>The unit that the target of the shown ability would attack on the hero's order; null for other abilities.</summary>
    public string? Order { get; set; }

    /// <summary>Whether the marked target will die from the shown attack but stand up again.</summary>
    public bool LetsTargetRise { get; set; }

    /// <summary>Returns the damage that enemies could deal to the selected hero on the tile from which he acts; null if there is none or it is not shown.</summary>
    public Func<string?>? TellThreat { get; set; }

    /// <summary>The warning that an enemy aims at the selected hero on a tile, and the end of the key for the advice; null without one.</summary>
    public (IEntity Tile, string Words, string Advice)? Aim { get; set; }
}
