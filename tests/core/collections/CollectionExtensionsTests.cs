namespace KalnCore.Tests;

public class CollectionExtensionsTests
{
    static readonly List<char> Abc = [.. "abc"];

    [Theory]
    [InlineData(-5, 'a')]
    [InlineData(-1, 'a')]
    [InlineData(1, 'b')]
    [InlineData(3, 'c')]
    [InlineData(7, 'c')]
    public void IndexesOutsideTheList(int index, char clamped)
    {
        Assert.Equal(clamped, Abc.ClampedElementAt(index));
        Assert.Equal(index == 1 ? 'b' : '-', Abc.Get(index, '-'));
    }

    [Fact]
    public void AnEmptyListHasNoElementToRead()
    {
        Assert.Throws<ArgumentOutOfRangeException>(() => new List<int>().ClampedElementAt(0));
        Assert.Throws<ArgumentOutOfRangeException>(() => new List<int>().Last());
    }

    [Fact]
    public void RemovesAndFiltersFromTheEnd()
    {
        string asked = "";
        var list = new List<char>(Abc);
        list.FilterInPlace(c => { asked += c; return c != 'b'; });
        list.Remove(c => { asked += c; return c == 'a'; });
        Assert.Equal("cbaca", asked);
        Assert.Equal(['c'], list);

        list = [.. "abab"];
        Assert.True(list.RemoveOne(c => c == 'a', out int index));
        Assert.Equal(2, index);
        Assert.False(((List<char>?)null).RemoveOne(_ => true, out index));
        Assert.Equal(-1, index);

        list = [.. "abaa"];
        ((IList<char>)list).RemoveRange((IList<char>)[.. "aa"]);
        Assert.Equal("ba", string.Concat(list));
    }

    [Fact]
    public void FilteringAnOrderedSetKeepsItASet()
    {
        var set = new OrderedSet<string>(["a", "b"]);
        set.FilterInPlace(item => item == "a");
        ((IList<string>)set).AddRange(["a", "b"]);
        Assert.Equal(["a", "b"], set);
    }

    [Fact]
    public void ContentHashesDependOnOrderAndSkipNull()
    {
        Assert.Equal(19, ((List<int>?)null).GetContentHashCode());
        Assert.Equal(19, new List<string?> { null }.GetContentHashCode());
        Assert.Equal(590, new List<int> { 1 }.GetContentHashCode());
        Assert.NotEqual(new List<int> { 1, 2 }.GetContentHashCode(), new List<int> { 2, 1 }.GetContentHashCode());
    }

    [Fact]
    public void TheFirstEntryOfAKeyWins()
    {
        List<(string Key, int Value)> entries = [("a", 1), ("b", 2), ("a", 3)];
        var dictionary = entries.ToDictionary(entry => entry.Key, entry => entry.Value, ignoreDuplicatedKeys: true);
        Assert.Equal("{{a=1},{b=2}}", dictionary.ToStringIncludingContent());
        Assert.Throws<ArgumentException>(() => entries.ToDictionary(entry => entry.Key, entry => entry.Value, ignoreDuplicatedKeys: false));
    }

    [Fact]
    public void SequencesReadTheirSourcesLate()
    {
        int calls = 0;
        Assert.Equal(10, Enumerable.First(new[] { 1, 2, 3 }.MapEnumerable(i => { calls++; return i * 10; })));
        Assert.Equal(1, calls);

        var nested = new[] { "", "a bc" }.GetNestedEnumerator(text => text.Split(' ', StringSplitOptions.RemoveEmptyEntries), part => part);
        string letters = "";
        while (nested.MoveNext()) letters += nested.Current;
        Assert.Equal("abc", letters);
    }

    [Fact]
    public void SmallOnes()
    {
        Assert.Equal("null", ((int[]?)null).ToStringNullSafe());
        Assert.Equal("[1, 2]", new[] { 1, 2 }.ToStringNullSafe());
        Assert.Empty(((ICollection<int>?)null).ToArray());
        Assert.False(Endless().IsNullOrEmpty());

        static IEnumerable<int> Endless() { while (true) yield return 1; }
    }
}
