namespace KalnMeta;

public class FeatureUnlocker
{
    /// <summary>Under which it is remembered that the player has seen something.</summary>
    public static string CreateSeenKeyFor(Seen feature, params string?[] metadata) => string.Join('_', [$"F{(int)feature}", .. metadata]);
    public static string CreateSeenKeyForTutorial(string? tutorialId) => "tut:" + tutorialId;
}
