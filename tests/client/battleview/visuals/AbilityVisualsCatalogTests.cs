using KalnClient;

namespace KalnClient.Tests;

public class AbilityVisualsCatalogTests
{
    /// <summary>Those that boards, events and units ask for by their class.</summary>
    private static readonly string[] _ofTheBoard = ["FlarretAttackVisuals", "RarityCapTransformationVisuals", "SurvivalPickUnitVisuals", "TreasureBeachBattleWave"];

    [Fact]
    public void EveryLookShowsSomething()
    {
        HashSet<Type> used = [.. AbilityVisualsCatalog.ClassesInUse];
        // A wrong letter in a name, and an ability has no look of its own any more.
        Assert.Empty(from type in typeof(AbilityVisualsCatalog).Assembly.GetTypes()
            where !type.IsAbstract && (type.IsSubclassOf(typeof(AbilityVisualsBase)) || type.IsSubclassOf(typeof(ATriggeredEffectVisualsBase)))
                && !type.Name.StartsWith("Styled", StringComparison.Ordinal) && !type.Name.StartsWith("Default", StringComparison.Ordinal) && !type.Name.StartsWith("Delayed", StringComparison.Ordinal)
                && !_ofTheBoard.Contains(type.Name) && !used.Contains(type)
            select type.Name);
    }
}
