namespace KalnCore.Tests;

public class OrderedSetTests
{
    static OrderedSet<string> Set(string items) => new(items.Select(item => item.ToString()));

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
            case "add null": Assert.False(items.Add(null!)); break;
            case "write at 1": items[1] = "x"; break;
            case "write a present item": items[0] = "c"; break;
            case "remove b": Assert.True(items.Remove("b")); Assert.False(items.Remove("b")); break;
            case "remove at 0": items.RemoveAt(0); break;
            case "union dca": items.UnionWith(Set("dca")); break;
            case "except ax": items.ExceptWith(Set("ax")); break;
            case "intersect xca": items.IntersectWith(Set("xca")); break;
            case "intersect nothing": items.IntersectWith([]); break;
            case "remove where not b": Assert.Equal(2, items.RemoveWhere(item => item != "b")); break;
        }
        Assert.Equal(expected, string.Concat(items));
        Assert.Equal(expected.Length, items.Count);
        foreach (char item in "abcdx") Assert.Equal(expected.Contains(item), items.Contains(item.ToString()));
    }

    [Fact]
    public void AnIndexOutsideChangesNothing()
    {
        OrderedSet<string> set = Set("ab");
        Assert.Throws<ArgumentOutOfRangeException>(() => set.Insert(3, "c"));
        Assert.Throws<ArgumentOutOfRangeException>(() => set.RemoveAt(2));
        Assert.True(set.Add("c"));
        Assert.Empty(new OrderedSet<string>((string?)null));
    }
}
