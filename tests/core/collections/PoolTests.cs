/*
 * Checks what the collection pools hand out after a release, and how Publisher and the pools treat
 * changes during a walk and null arguments. The pool tests release an object, ask again and
 * compare references, so they depend on nobody else using the same pool in between.
 */
namespace KalnCore.Tests;

public class PoolTests
{
    /// <summary>
    /// Being private, this type gives pools that no other test class can name, which the reference
    /// comparison needs.
    /// </summary>
    private class Item;

    [Fact]
    public void AReleasedListComesBackEmpty()
    {
        var list = ListPool<Item>.Get([new(), new()]);
        list.ReturnToPool();
        Assert.Same(list, ListPool<Item>.Get());
        Assert.Empty(list);
    }

    [Fact]
    public void DisposableCollectionsKeepToTheirOwnPool()
    {
        // The cast to the base type picks the plain ReturnToPool, and even then the list has to
        // land in the disposable pool. Otherwise a caller of Get could receive it.
        DisposableList<PoolTests> list = ListPool<PoolTests>.GetDisposable();
        ((List<PoolTests>)list).ReturnToPool();
        Assert.NotSame(list, ListPool<PoolTests>.Get());
        // Leaving the using statement returns the list, so the next line can get the same one
        // again.
        using (var again = ListPool<PoolTests>.GetDisposable()) Assert.Same(list, again);
        Assert.Same(list, ListPool<PoolTests>.GetDisposable());

        DisposableQMHashSet<PoolTests> set = QMHashSetPool<PoolTests>.GetDisposable();
        ((QMHashSet<PoolTests>)set).ReturnToPool();
        Assert.NotSame(set, QMHashSetPool<PoolTests>.Get());
        Assert.Same(set, QMHashSetPool<PoolTests>.GetDisposable());
    }

    [Fact]
    public void SubscribersMayComeAndGoWhileTheyAreTold()
    {
        Publisher<string> publisher = new();
        publisher.Subscribe("first");
        publisher.Subscribe("first");
        List<string> told = [];
        // The walk must go over a snapshot: "second" joins during it and isn't told, and the
        // double subscription of "first" counts once.
        foreach (var subscriber in publisher.IterateOverSubscribers())
        {
            told.Add(subscriber);
            publisher.Unsubscribe(subscriber);
            publisher.Subscribe("second");
        }
        Assert.Equal(["first"], told);
        Assert.Equal((1, "second"), (publisher.CurrentSubscriberCount(), publisher.IterateOverSubscribers().Single()));
    }

    [Fact]
    public void MissingValues()
    {
        Assert.Empty(HashSetPool<string>.Get((string?)null));
        Assert.Empty(HashSetPool<string>.Get((IEnumerable<string>?)null));
        // A null sequence is an error for a list, while the hash set pool above answers it with an
        // empty set.
        Assert.Throws<ArgumentNullException>(() => ListPool<string>.Get((IEnumerable<string>)null!));
        ListPool<string>.Release(null);
        HashSetPool<string>.Release(null);
        QMHashSetPool<string>.Release(null);
        Assert.Equal("objectGenerator", Assert.Throws<ArgumentNullException>(() => new ObjectPool<int>(null!)).ParamName);
    }

    /// <summary>Battles walk dictionaries, and must meet the same order on every machine.</summary>
    [Fact]
    public void DictionariesKeepTheOrderOfInsertionAfterRemovals()
    {
        var dictionary = DictionaryPool<int, Item>.Get();
        for (int i = 1; i <= 3; i++) dictionary.Add(i, new());
        // The standard Dictionary reuses the slot of a removed key, which would list 4, 2, 3 here.
        dictionary.Remove(1);
        dictionary.Add(4, new());
        Assert.Equal([2, 3, 4], dictionary.Keys);
    }
}
