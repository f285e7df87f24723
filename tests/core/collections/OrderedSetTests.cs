/*
 * Checks that an OrderedSet keeps its items unique and in list order, whichever way it is changed.
 * One theory starts from a, b, c, applies a single change through IOrderedSet and compares order,
 * count and membership afterwards. The other tests cover items whose equality and hash code
 * disagree, and calls that fail or get null.
 */
namespace KalnCore.Tests;

public class OrderedSetTests
{
    /// <summary>
    /// Turns each character into an item of its own, so "dca" gives the items d, c and a in that
    /// order.
    /// </summary>
    private static OrderedSet<string> Set(string items) => new(items.Select(item => item.ToString()));

    /// <summary>Through the interface, because calls through a list would bypass the set.</summary>
    [Theory]
    [InlineData("add a present item", "abc")]
    [InlineData("add null", "abc")]
    [InlineData("write at 1", "axbc")]
    [InlineData("write a present item", "abc")]
    [InlineData("remove b", "ac")]
    [InlineData("remove at 0", "bc")]
    [InlineData("union dca", "abcd")]
    [InlineData("except ax", "bc")]
    [InlineData("intersect xca", "ac")]
    [InlineData("intersect nothing", "")]
    [InlineData("remove where not b", "b")]
    public void KeepsTheOrderOfTheList(string change, string expected)
    {
        OrderedSet<string> set = Set("abc");
        IOrderedSet<string> items = set;
        switch (change)
        {
            case "add a present item": Assert.False(items.Add("a")); break;
            case "add null": Assert.False(items.Add(null)); break;
            case "write at 1": items[1] = "x"; break;
            // The item c already stands at index 2, so writing it at index 0 has to leave a in
            // place.
            case "write a present item": items[0] = "c"; break;
            case "remove b": Assert.True(items.Remove("b")); Assert.False(items.Remove("b")); break;
            case "remove at 0": items.RemoveAt(0); break;
            case "union dca": items.UnionWith(Set("dca")); break;
            case "except ax": items.ExceptWith(Set("ax")); break;
            // The argument lists c before a, yet the result is ac: the argument only selects, and
            // the set's own order stays.
            case "intersect xca": items.IntersectWith(Set("xca")); break;
            case "intersect nothing": items.IntersectWith([]); break;
            case "remove where not b": Assert.Equal(2, items.RemoveWhere(item => item != "b")); break;
        }
        Assert.Equal(expected, string.Concat(items));
        Assert.Equal(expected.Length, items.Count);
        // A change that reached the list but not the lookup would pass the two checks above and
        // fail here.
        foreach (char item in "abcdx") Assert.Equal(expected.Contains(item), items.Contains(item.ToString()));
    }

    /// <summary>Equal in any order, but the hash code depends on it; like the positions of large units.</summary>
    private sealed record Pair(int A, int B)
    {
        public bool Equals(Pair? other) => other != null && (A == other.A && B == other.B || A == other.B && B == other.A);
        public override int GetHashCode() => A * 31 + B;
    }

    /// <summary>Small and large sets work differently inside.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(20)]
    public void HashCodesTellItemsApart(int others)
    {
        OrderedSet<Pair> set = new(Enumerable.Range(100, others).Select(i => new Pair(i, i)));
        Assert.True(set.Add(new(1, 2)));
        // The pairs (1, 2) and (2, 1) are equal but hash to 33 and 63, so a search by Equals alone
        // would refuse this one.
        Assert.True(set.Add(new(2, 1)));
        Assert.False(set.Add(new(2, 1)));
        Assert.True(set.Remove(new(2, 1)));
        Assert.Equal(1, set[^1].A);
        Assert.Equal(others, set.RemoveWhere(pair => pair.A >= 100));
        Assert.True(set.Contains(new(1, 2)) && !set.Contains(new(2, 1)) && set.Count == 1);
    }

    [Fact]
    public void AnIndexOutsideChangesNothing()
    {
        OrderedSet<string> set = Set("ab");
        // Had the failed insert already noted c as present, the Add below would return false.
        Assert.Throws<ArgumentOutOfRangeException>(() => set.Insert(3, "c"));
        Assert.Throws<ArgumentOutOfRangeException>(() => set.RemoveAt(2));
        Assert.True(set.Add("c"));
        Assert.Empty(new OrderedSet<string>((string?)null));
    }
}
