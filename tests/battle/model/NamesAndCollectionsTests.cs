/*
 * Covers the helpers that turn names and numbers into game terms, namely campaign addresses, unit
 * ids, factions and alliances, together with the extension methods for collections and indexes.
 * These are mostly pure functions, so the tests compare literals. Shuffling is the exception, as
 * it depends on random draws; FixedDraws scripts these and records the bounds it was asked for.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class NamesAndCollectionsTests
{
    /// <summary>
    /// Standard and Mirror are cut into parts of 15 locations, Elite and EliteMirror into parts of
    /// 8: location 20 is 2 * 8 + 4, hence part 2 and index 4. The boss sits at the last index of a
    /// part, 14 or 7.
    /// </summary>
    [Theory]
    [InlineData(14, CampaignType.Standard, 0, 14, true)]
    [InlineData(15, CampaignType.Mirror, 1, 0, false)]
    [InlineData(7, CampaignType.Elite, 0, 7, true)]
    [InlineData(20, CampaignType.EliteMirror, 2, 4, false)]
    public void AddressOfABattle(int location, CampaignType type, int part, int indexInPart, bool isBoss)
    {
        CampaignAddress address = new(location, type, "c");
        Assert.Equal((part, indexInPart, isBoss, $"{(int)type}.c"), (address.Part, address.LocationIndexInPart, address.IsBossLevel, address.UniqueCampaignId));
        Assert.True(CampaignAddress.GetIsBossLevel(CampaignAddress.GetBossLocationIndex(part, type), type));
        // Event has no part length to look up, so the constructor already throws.
        Assert.Throws<KeyNotFoundException>(() => new CampaignAddress(location, CampaignType.Event, "c"));
        Assert.Equal(part, CampaignAddress.CreateFromPart(part, type, "c").Part);
    }

    /// <summary>
    /// The level is the number after the first colon. In "u:x:blue" that is not a number, so the
    /// level falls back to 1 and the ending is left out of the universe id, while "Blue" in the
    /// first row is appended with an underscore. The suffix starts at an underscore, which is why
    /// an id without one comes back whole.
    /// </summary>
    [Theory]
    [InlineData("u_x:3:Blue", "u_x", "u", 3, "u_x_Blue")]
    [InlineData("u:x:blue", "u", "u:x:blue", 1, "u")]
    [InlineData("u", "u", "u", 1, "u")]
    public void PartsOfAUnitId(string id, string withoutLevel, string withoutSuffix, int level, string forUniverse)
    {
        Assert.Equal(withoutLevel, UnitNamingConventions.GetUnitIdWithoutLevel(id));
        Assert.Equal(withoutSuffix, UnitNamingConventions.GetUnitIdWithoutSuffix(id));
        Assert.Equal(level, (int)UnitNamingConventions.GetLevelFromUnitId(id));
        Assert.Equal(forUniverse, UnitNamingConventions.GetUnitIdForUniverse(id));
        Assert.Equal("", UnitNamingConventions.GetUnitIdWithLevel("", level));
    }

    /// <summary>
    /// The colour at the end decides, so Blue in the middle of the first name does not count. Case
    /// matters too: "elvenwhite" has no affinity.
    /// </summary>
    [Theory]
    [InlineData("crownBlueAndRed", UnitAffinity.Red)]
    [InlineData("elvenWhite", UnitAffinity.White)]
    [InlineData("elvenwhite", null)]
    public void AFactionIsNamedAfterItsColour(string faction, UnitAffinity? affinity)
    {
        Assert.Equal(affinity != null, UnitNamingConventions.TryGetAffinityFromFactionIdSlow(faction, out UnitAffinity found));
        // A failed look-up leaves the default value in the out parameter.
        Assert.Equal(affinity ?? default, found);
    }

    [Fact]
    public void AlliancesHaveTracks()
    {
        Assert.Equal(("Dominion", "Chaos"), (GrandAlliance.ToGrandAlliance(3), GrandAlliance.ToGrandAlliance(2)));
        // Track indexes are not the numbers ToGrandAlliance takes: Dominion is number 3 there but
        // has track 2. An unknown name gives null.
        Assert.Equal((2, null), (GrandAlliance.GrandAllianceRewardToTrackIndex("Dominion"), GrandAlliance.GrandAllianceRewardToTrackIndex("x")));
        Assert.All(GrandAlliance.GrandAlliances, id => Assert.Equal(id, GrandAlliance.GetGrandAllianceId(GrandAlliance.GetTrait(id))));
    }

    [Fact]
    public void MapsKeepTheirOrder()
    {
        OrderedDictionary<string, int> map = new() { ["a"] = 2, ["b"] = 5 };
        map.Merge(new Dictionary<string, int> { ["c"] = 1, ["a"] = 1 });
        // Setting an existing key keeps its place, so "a" stays in front with its new value.
        map.SetOrAdd("a", 4);
        Assert.Equal("[[a, 4], [b, 5], [c, 1]]", map.ToDebugString());
        // AddRange is not undone when it fails: "d" is already in the map when the duplicate "a"
        // throws, so the count rises from 3 to 4.
        Assert.Throws<ArgumentException>(() => map.AddRange(new Dictionary<string, int> { ["d"] = 1, ["a"] = 1 }));
        Assert.Equal(4, map.Count);
        Assert.Equal(7, map.TryGetValueWithDefault("x", () => 7));
        Assert.Equal("null", ((List<int>?)null).ToStringIncludingContent());
    }

    [Fact]
    public void SequencesAreWalkedWhileTheyChange()
    {
        List<int> numbers = [1, 2, 3];
        // Removing from a list while a foreach walks that same list would throw, hence the walk
        // over a copy.
        foreach (var number in numbers.IterateOverCopy()) numbers.Remove(number);
        Assert.Empty(numbers);
        Assert.Equal([1, 2, 3], new[] { 1 }.EnumerableWith([2], [], [3]));
        Assert.Equal((null, 4), (numbers.TryGetFirstVal(), new[] { 4, 5 }.TryGetFirstVal()));
        // In C# -1 % 2 is -1, so a comparison of the remainder with 1 would miss negative odd
        // numbers.
        Assert.Equal([true, true, false], new[] { -1, 3, 4 }.Select(number => number.IsOdd()));
        // Indexes wrap in both directions: -1 becomes 5 and 13 becomes 1 for length 6. With length
        // 0 the index comes back unchanged, where a plain remainder would divide by zero.
        Assert.Equal([5, 1, 7], new[] { (-1).WrapArrayIndex(6), 13.WrapArrayIndex(6), 7.WrapArrayIndex(0) });
    }

    [Fact]
    public void ShufflingDrawsOncePerElementButOne()
    {
        // The shuffle works from the end. Draw 0 of 3 swaps 'c' with 'a', and draw 1 of 2 leaves
        // 'b' where it is. The number and bounds of the draws matter because an extra one would
        // shift all later results of a seeded generator.
        FixedDraws rng = new(0, 1);
        List<char> list = ['a', 'b', 'c'];
        list.Shuffle(rng);
        Assert.Equal(['c', 'b', 'a'], list);
        Assert.Equal([3, 2], rng.Bounds);
    }

    /// <summary>
    /// Hands out the given numbers in turn. The other ways to draw throw, so a shuffle that
    /// switched to one of them would fail here, as would one that draws more often than scripted.
    /// </summary>
    private sealed class FixedDraws(params int[] draws) : IPseudoRNG
    {
        public readonly List<int> Bounds = [];

        public int Seed => 0;

        public int Next(int n)
        {
            // Recording the bound first makes Count - 1 the index of the current draw.
            Bounds.Add(n);
            return draws[Bounds.Count - 1];
        }

        public int Next(int min, int max) => throw new NotSupportedException();
        public Fix64 Next(Fix64 min, Fix64 max) => throw new NotSupportedException();
        public bool NextBool(Fix64 probability) => throw new NotSupportedException();
        public bool NextBool(int probability) => throw new NotSupportedException();
        public T NextElement<T>(IList<T> list) => throw new NotSupportedException();
        public void AddListener(IRngEventListener? listener) => throw new NotSupportedException();
    }
}
