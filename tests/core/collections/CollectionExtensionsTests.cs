/*
 * Pins how the collection extensions treat order, duplicates, null and indexes out of range. Many
 * of them accept a null list and treat it as an empty one, which the tests reach by casting null
 * to the list type. Several tests record the calls to their callbacks, because the order or number
 * of those calls is part of what is promised. The shared list of a, b and c is only read; tests
 * that change a list make their own.
 */
namespace KalnCore.Tests;

public class CollectionExtensionsTests
{
    private static readonly List<char> _abc = [.. "abc"];

    [Theory]
    [InlineData(-5, 'b', 'a')]
    [InlineData(-1, 'c', 'a')]
    [InlineData(1, 'b', 'b')]
    [InlineData(3, 'a', 'c')]
    [InlineData(7, 'b', 'c')]
    public void IndexesOutsideTheList(int index, char wrapped, char clamped)
    {
        // Wrapping counts from the end for negative indexes: -5 % 3 is -2 in C#, and adding 3
        // gives index 1, 'b'. Clamping takes the nearest end, and Get falls back to the given
        // value on both sides.
        Assert.Equal(wrapped, _abc.WrappedElementAt(index));
        Assert.Equal(clamped, _abc.ClampedElementAt(index));
        Assert.Equal(index == 1 ? 'b' : '-', _abc.Get(index, '-'));
    }

    [Fact]
    public void AnEmptyListHasNoElementToRead()
    {
        Assert.Throws<ArgumentOutOfRangeException>(() => new List<int>().WrappedElementAt(0));
        Assert.Throws<ArgumentOutOfRangeException>(() => new List<int>().ClampedElementAt(0));
        Assert.Throws<ArgumentOutOfRangeException>(() => new List<int>().Last());
        // Unlike Get, GetOrDefault covers only indexes past the end; a negative one throws.
        Assert.Throws<ArgumentOutOfRangeException>(() => _abc.GetOrDefault(-1, '-'));
        Assert.Equal('-', _abc.GetOrDefault(3, '-'));
    }

    [Fact]
    public void RemovesAndFiltersFromTheEnd()
    {
        string asked = "";
        var list = new List<char>(_abc);
        list.FilterInPlace(c => { asked += c; return c != 'b'; });
        list.Remove(c => { asked += c; return c == 'a'; });
        // The filter asks about c, b, a and drops b; the removal then asks about c, a. Going
        // backwards, a removal doesn't shift the elements still to be visited.
        Assert.Equal("cbaca", asked);
        Assert.Equal(['c'], list);

        list = [.. "abab"];
        Assert.True(list.RemoveOne(c => c == 'a', out int index));
        // The search runs from the end too, so the later of the two matches goes.
        Assert.Equal(2, index);
        Assert.False(((List<char>?)null).RemoveOne(_ => true, out index));
        Assert.Equal(-1, index);

        // Each element of the range removes one occurrence, the first: "abaa" becomes "baa", then
        // "ba".
        list = [.. "abaa"];
        ((IList<char>)list).RemoveRange((IList<char>)[.. "aa"]);
        Assert.Equal("ba", string.Concat(list));
    }

    [Fact]
    public void FilteringAnOrderedSetKeepsItASet()
    {
        var set = new OrderedSet<string>(["a", "b"]);
        // Filtering must also forget "b" as a member, or adding it again below would be refused;
        // "a" is still known and isn't added twice.
        set.FilterInPlace(item => item == "a");
        ((IList<string>)set).AddRange(["a", "b"]);
        Assert.Equal(["a", "b"], set);
    }

    /// <summary>
    /// Counts matter as well as members: "xyx" and "xyy" use the same letters but differ. Null
    /// equals an empty list, and the answer must be the same from both sides.
    /// </summary>
    [Theory]
    [InlineData("xyz", "xy", false)]
    [InlineData("xx", "x", false)]
    [InlineData("xyx", "xxy", true)]
    [InlineData("xyx", "xyy", false)]
    [InlineData("", null, true)]
    [InlineData("x", null, false)]
    public void EquivalentListsHoldTheSameInAnyOrder(string a, string? b, bool expected)
    {
        List<char> first = [.. a];
        List<char>? second = b == null ? null : [.. b];
        Assert.Equal(expected, first.IsEquivalentTo(second));
        Assert.Equal(expected, second.IsEquivalentTo(first));
    }

    [Fact]
    public void ContentHashesDependOnOrderAndSkipNull()
    {
        Assert.Equal(19, ((List<int>?)null).GetContentHashCode());
        Assert.Equal(19, new List<string?> { null }.GetContentHashCode());
        // The hash starts at 19, and 590 is 19 * 31 + 1. A null element leaves the 19 untouched.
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
        List<int> second = [2];
        var combined = new[] { 1, 2 }.GetCombinedEnumerable(second);
        // Added after the sequence was made but before it is read, so 3 must appear, and again on
        // the second pass.
        second.Add(3);
        Assert.Equal([1, 2, 2, 3], combined);
        Assert.Equal([1, 2, 2, 3], combined);

        int calls = 0;
        Assert.Equal(10, Enumerable.First(new[] { 1, 2, 3 }.MapEnumerable(i => { calls++; return i * 10; })));
        // Only the element asked for is mapped; mapping the whole array up front would make this
        // 3.
        Assert.Equal(1, calls);

        // The empty text yields no parts, so MoveNext has to pass over it to the next text instead
        // of ending there.
        var nested = new[] { "", "a bc" }.GetNestedEnumerator(text => text.Split(' ', StringSplitOptions.RemoveEmptyEntries), part => part);
        string letters = "";
        while (nested.MoveNext()) letters += nested.Current;
        Assert.Equal("abc", letters);
    }

    /// <summary>
    /// Within a combination elements ascend by value, but candidates are tried in the order of the
    /// source: from "312", 1 is paired with 3 before 2. A length above the number of elements gives
    /// nothing.
    /// </summary>
    [Theory]
    [InlineData("1234", 3, "123 124 134 234")]
    [InlineData("312", 2, "13 12 23")]
    [InlineData("12", 3, "")]
    public void CombinationsFollowTheSequence(string elements, int length, string expected) =>
        Assert.Equal(expected, string.Join(' ', elements.GetKCombs(length).Select(letters => string.Concat(letters))));

    [Fact]
    public void ListsAreAskedAboutSeveralElementsAtOnce()
    {
        List<char> none = [];
        // An empty question is answered as in logic: any is false, all and none are true.
        Assert.Equal((false, true, true), (_abc.ContainsAnyOf(none), _abc.ContainsAll(none), _abc.ContainsNone(none)));
        Assert.Equal((true, false, false), (_abc.ContainsAnyOf([.. "xb"]), _abc.ContainsAll([.. "xb"]), _abc.ContainsNone([.. "xb"])));
        Assert.True(_abc.ContainsNone(null) && _abc.MatchesAny(c => c > 'b') && !none.MatchesAny(_ => true));
    }

    [Fact]
    public void WhatIsTakenOutIsGivenBack()
    {
        List<string> list = ["a", "b", "b", "c"];
        // The tuple is evaluated from left to right and each call changes the list: one "b" goes,
        // "x" finds nothing and gives null, and "c" is by then at index 2.
        Assert.Equal(("b", null, "c"), (list.RemoveAndReturn(it => it == "b"), list.RemoveAndReturn(it => it == "x"), list.RemoveAndReturnAt(2)));
        Assert.Equal(["a"], list.FilterNewList(it => it == "a"));
        Assert.Equal(["a", "b"], list);
        Assert.Equal(("a", null, null), (list.GetFirstOrNull(), ((List<string>?)null).GetFirstOrNull(), ((IReadOnlyList<string>)[]).GetFirstOrNullReadOnly()));
        Assert.Empty(((List<string>?)null).EmptyListIfNull());
    }

    [Fact]
    public void ACopyFromThePoolIsASetOfItsOwn()
    {
        HashSet<int> numbers = [1, 2], copy = numbers.CopyToHashSetFromPool();
        copy.Add(3);
        Assert.Equal((2, 3), (numbers.Count, copy.Count));
        // Comes after the assertions, since a returned set belongs to the pool again and must not
        // be read.
        copy.ReturnToPool();
        QMHashSet<int> others = [4];
        var copyOfOthers = others.CopyFromPool();
        Assert.Equal([4], copyOfOthers);
        Assert.NotSame(others, copyOfOthers);
        copyOfOthers.ReturnToPool();
    }

    [Fact]
    public void SmallOnes()
    {
        Assert.Equal("null", ((int[]?)null).ToStringNullSafe());
        Assert.Equal("[1, 2]", new[] { 1, 2 }.ToStringNullSafe());
        // An index past the end gives the last element.
        Assert.Equal(30, new[] { 5, 10, 30 }.GetCapped(7));
        Assert.Equal([1, 2], new[] { 1, 2 }.CopyWithFirstElements(5));
        Assert.False(((int[]?)null).ContainsIndex(0));
        Assert.False(_abc.ContainsIndex(-1) || _abc.ContainsIndex(3));
        Assert.Empty(((ICollection<int>?)null).ToArray());
        // The sequence never ends, so the check may look at no more than its beginning; counting
        // would hang.
        Assert.False(Endless().IsNullOrEmpty());

        static IEnumerable<int> Endless() { while (true) yield return 1; }
    }
}
