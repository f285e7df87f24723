/*
 * Checks the matching rules of tag and number filters and the precedence between allowed and
 * disallowed lists, by building small configurations in code and asking each for its verdict.
 */
using KalnBattle;

namespace KalnMeta.Tests;

public class FilterTests
{
    /// <summary>
    /// Tags match regardless of case, and a matching tag or number is enough alone. The range 3 to
    /// 3 includes its ends, so 3 passes and 4 fails, even beside the entry without bounds.
    /// Inverting does not turn missing input into a match.
    /// </summary>
    [Theory]
    [InlineData("a", false, "A", null, true)]
    [InlineData("a", true, "A", null, false)]
    [InlineData("a", true, "b", null, true)]
    [InlineData("a", true, null, null, false)]   // nothing to look at
    [InlineData(null, false, null, 3, true)]
    [InlineData(null, false, null, 4, false)]
    public void AFilterMatchesAnyTagOrNumber(string? tag, bool invert, string? otherTag, int? number, bool matches)
    {
        FilterConfig filter = new() { tags = tag == null ? null : [tag], ints = [new() { property = "n", min = 3, max = 3 }, new() { property = "n" }], invert = invert };
        List<KeyValuePair<string, int>>? numbers = number == null ? null : [new("n", number.Value)];
        Assert.Equal(matches, new FiltersConfig { filters = [filter] }.Match(otherTag == null ? null : [otherTag], numbers));
        // With no filters at all, even null input matches.
        Assert.True(new FiltersConfig().Match(null, null));
    }

    [Fact]
    public void RestrictionsAllowOrDisallow()
    {
        // A mode on both lists is allowed: the allowed list wins.
        Assert.True(new GameModeRestrictions { allowed = [GameMode.Campaign], disallowed = [GameMode.Campaign] }.IsGameModeAllowed(GameMode.Campaign));
        Assert.False(new GameModeRestrictions { disallowed = [GameMode.Campaign] }.IsGameModeAllowed(GameMode.Campaign));
        Assert.True(new GameModeRestrictions().IsGameModeAllowed(GameMode.Campaign));
        // An empty allowed list adds no filter, so just the one for Flying remains; with neither
        // list the result is null, not an empty list.
        Assert.IsType<UnitWithoutTraitFilter>(Assert.Single(new TraitRestrictions { allowed = [], disallowed = [UnitTrait.Flying] }.ToUnitFilters()!));
        Assert.Null(new TraitRestrictions().ToUnitFilters());
    }
}
