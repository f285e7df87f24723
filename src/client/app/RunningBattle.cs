namespace KalnClient;

/// <summary>Whether there is a battle, for all who keep quiet meanwhile. It is told by the battle's scene.</summary>
public static class RunningBattle
{
    /// <summary>A battle scene is loading or running.</summary>
    public static bool IsActive { get; internal set; }

    /// <summary>The name of the game mode of the last one.</summary>
    public static string? Mode { get; internal set; }
    public static bool IsBattleActive { get; internal set; }

    /// <summary>Whether tab, digits and arrows mean heroes, also while these wait for their turn.</summary>
    public static Func<bool>? LeadsHeroes { get; internal set; }

    /// <summary>Whether somebody waits for a place, to which the arrows lead.</summary>
    public static Func<bool>? PlacesHero { get; internal set; }

    /// <summary>Leads from hero to hero; true goes back.</summary>
    public static Action<bool>? ChooseNextUnit { get; internal set; }

    /// <summary>Marks the next tile, target or place in that direction on the screen.</summary>
    public static Action<Vector2>? MarkNext { get; internal set; }

    /// <summary>Taps the ability button at that place.</summary>
    public static Action<int>? TapAbility { get; internal set; }

    /// <summary>The kinds of units that the player fights there.</summary>
    public static IReadOnlySet<string> Enemies { get; internal set; } = new HashSet<string>();

    /// <summary>The player's heroes who lay on the ground at its end.</summary>
    public static IReadOnlySet<string> Fallen { get; internal set; } = new HashSet<string>();
}
