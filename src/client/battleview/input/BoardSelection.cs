using KalnBattle;

namespace KalnClient;

public interface IBoardSelection
{
    IEntity? SelectedUnit { get; }

    /// <summary>Who was selected last, also when nobody is any more, and in which turn of its player.</summary>
    (EntityId Unit, int Turn)? LastUnit { get; }

    /// <summary>Where the selection acts from: the unit's main tile, or the one it is to move to.</summary>
    IEntity? SelectedTile { get; }

    /// <summary>Chosen by resting the finger on it.</summary>
    IEntity? LockedTile { get; }

    /// <summary>None stands for the unit's default ability.</summary>
    IUnitAbility? SelectedAbility { get; }

    /// <summary>The player has seen what would happen to this one and others; another tap does it.</summary>
    IEntity? AskedTarget { get; }

    /// <summary>Waits for the tap that confirms it.</summary>
    IEntity? MarkedTarget { get; }
}

/// <summary>What the player has selected on the board.</summary>
public sealed class BoardSelection : IBoardSelection
{
    public IEntity? SelectedUnit { get; set; }
    public (EntityId Unit, int Turn)? LastUnit { get; set; }
    public IEntity? SelectedTile { get; set; }
    public IEntity? LockedTile { get; set; }
    public IUnitAbility? SelectedAbility { get; set; }

    public IEntity? MarkedTarget { get; set; }

    public IEntity? AskedTarget { get; set; }

    /// <summary>Something speaks against the asked target, and the player was told.</summary>
    public bool IsDoubted { get; set; }

    /// <summary>The marked target is struck from another place than the tile that was chosen before.</summary>
    public bool IsElsewhere { get; set; }

    /// <summary>The finger is still down, and confirms by being lifted.</summary>
    public bool IsPulled { get; set; }

    /// <summary>What the player is told against the selected tile; none where nothing speaks against it.</summary>
    public string? Danger { get; set; }

    /// <summary>Nothing but the ground speaks against <see cref="Order"/>.</summary>
    public bool IsOrderFromDanger { get; set; }

    /// <summary>What waits for the unit on the selected tile, such as fire; none where nothing does.</summary>
    public string? Ground { get; set; }

    /// <summary>What is left of the shot of a marksman who aims at the unit, once it has gone to the selected tile; none where nobody does.</summary>
    public string? Shot { get; set; }

    /// <summary>What the player is told against the strike that is shown; none where nothing speaks against it.</summary>
    public string? Warning { get; set; }

    /// <summary>Whom the target of the shown ability would strike; none where it tells nobody to.</summary>
    public string? Order { get; set; }

    /// <summary>The marked target falls to the shown strike, and stands up again.</summary>
    public bool LetsTargetRise { get; set; }

    /// <summary>What enemies could do to the selected hero where he stands, or where he goes to strike; none where they cannot, or where that is not shown.</summary>
    public Func<string?>? TellThreat { get; set; }

    /// <summary>Who aims at the selected hero on that tile, and the end of the key of what helps; none where nobody does.</summary>
    public (IEntity Tile, string Words, string Advice)? Aim { get; set; }
}
