/*
 * Checks what SortedCappedValueStore keeps when it is full, what it protects and how it sorts.
 * Create makes a store whose callback collects the removed values in _removed, so tests can
 * compare what stayed with what went.
 */
using Xunit;

namespace KalnClient.Tests;

public sealed class SortedCappedValueStoreTests
{
    private readonly List<string> _removed = [];

    /// <summary>
    /// Descending lists the smallest sort id first and Ascending the largest: 1, 3 and 2 come out
    /// as 3, 2, 1.
    /// </summary>
    private SortedCappedValueStore<string, string> Create(int most, SortOrder order = SortOrder.Descending) => new(most, order, (_, value) => _removed.Add(value));

    [Fact]
    public void TheOldestMakeRoomButNotForWhatIsOlderStill()
    {
        var store = Create(3);
        foreach (var id in (long[])[10, 20, 30]) Assert.True(store.Add($"k{id}", id, $"v{id}", false));
        // 5 is older than the oldest, 10, and is refused. 25 pushes 10 out and takes its place
        // between 20 and 30.
        Assert.False(store.Add("k5", 5, "v5", false));
        Assert.True(store.Add("k25", 25, "v25", false));
        Assert.Equal(["v20", "v25", "v30"], store.GetAllNonNull());
        Assert.Equal(["v10"], _removed);
        // At the same time as the oldest.
        Assert.True(store.Add("other", 20, "other", false));
        Assert.Equal(["other", "v25", "v30"], store.GetAllNonNull());
    }

    [Fact]
    public void WhatIsProtectedStaysAndAlwaysFindsRoomAsLongAsSomethingElseIsThere()
    {
        var store = Create(2);
        store.Add("wish", 50, "wish", true);
        store.Add("new", 90, "new", false);
        // The protected value gets in although it is the oldest, and the unprotected one gives way
        // although it is the newest. With both places protected, nothing more gets in.
        Assert.True(store.Add("old wish", 10, "old wish", true));
        Assert.Equal(["old wish", "wish"], store.GetAllNonNull());
        Assert.False(store.Add("newest", 100, "newest", false));
        Assert.False(store.Add("third wish", 100, "third wish", true));
    }

    [Fact]
    public void PlacesFollowTheTimeThenTheOrderOfArrival()
    {
        var store = Create(9);
        store.Add("b", 100, "b", false);
        store.Add("c", 100, "c", false);
        store.Add("a", 99, null, false);
        // A known key gets the new value but keeps its sort id of 100, otherwise it would stand
        // behind "c".
        store.Add("b", 500, "b2", false);
        Assert.Equal(["a", "b", "c"], store.GetAllKeys());
        // The index counts values that are not null: "a" has none and gets -1, "b" is 0 and "c" is
        // 1. An unknown key gets 0.
        Assert.Equal((3, -1, 0, 1, 0), (store.Count, store.GetNonNullSortIndex("a"), store.GetNonNullSortIndex("b"), store.GetNonNullSortIndex("c"), store.GetNonNullSortIndex("nobody")));
        store.UpdateSortId("b", 101);
        Assert.Equal(["a", "c", "b"], store.GetAllKeys());
        Assert.Empty(_removed);
        store.Clear();
        Assert.Equal(["c", "b2"], _removed);
        var newestFirst = Create(9, SortOrder.Ascending);
        foreach (var id in (long[])[1, 3, 2]) newestFirst.Add($"{id}", id, $"{id}", false);
        Assert.Equal(["3", "2", "1"], newestFirst.GetAllKeys());
    }
}
