namespace KalnClient;

/// <summary>Tells other code whether a battle is running. It is set by the battle's scene.</summary>
public static class RunningBattle
{
    /// <summary>Whether a battle scene is loading or running.</summary>
    public static bool IsActive { get; internal set; }

    /// <summary>The name of the last battle's game mode.</summary>
    public static string? Mode { get; internal set; }
    public static bool IsBattleActive { get; internal set; }

    /// <summary>Whether the tab, number and arrow keys control heroes, including the time in which these wait for their turn.</summary>
    public static Func<bool>? LeadsHeroes { get; internal set; }

    /// <summary>Whether a unit is waiting for its place, which is chosen with the arrow keys.</summary>
    public static Func<bool>? PlacesHero { get; internal set; }

    /// <summary>Whether that unit comes from the cards. One that stood on the board can also be taken off it, by its card.</summary>
    public static Func<bool>? HoldsNewcomer { get; internal set; }

    /// <summary>Selects the next hero, or the previous one if the value is true.</summary>
    public static Action<bool>? ChooseNextUnit { get; internal set; }

    /// <summary>Marks the next tile, target or place in this direction on the screen.</summary>
    public static Action<Vector2>? MarkNext { get; internal set; }

    /// <summary>Taps the ability's button with this number.</summary>
    public static Action<int>? TapAbility { get; internal set; }

    /// <summary>Answers the enter key while nothing is marked on the board. Returns false if the key may press a button, such as the one that ends the turn.</summary>
    public static Func<bool>? AnswerEnter { get; internal set; }

    /// <summary>Follows the letters that have a meaning in a battle. The value tells whether shift turns the order round.</summary>
    public static Action<bool>? ListenToLetters { get; internal set; }

    /// <summary>The kinds of enemies in the battle.</summary>
    public static IReadOnlySet<string> Enemies { get; internal set; } = new HashSet<string>();

    /// <summary>The player's heroes who were dead at the end of the last battle.</summary>
    public static IReadOnlySet<string> Fallen { get; internal set; } = new HashSet<string>();
}
