/*
 * Checks that a reference to an engine object stops having a value once the object is destroyed,
 * as long as its type argument is an engine type.
 */
using Engine;

namespace KalnClient.Tests;

public class NullableRefEngineTests
{
    private sealed class Thing : EngineObject;

    [Fact]
    public void ADestroyedObjectIsAbsent()
    {
        var thing = new Thing();
        var reference = thing.NullableEngine();
        Assert.True(reference.TryGet(out _));
        EngineObject.DestroyNow(thing);
        Assert.False(reference.HasValue());
        // Had Try run the callback, its exception would fail the test.
        Assert.False(reference.Try(_ => throw new InvalidOperationException()));
        Assert.True(new NullableRefEngine<object>(thing).HasValue()); // behind another type nothing tells of it
        Assert.False(((NullableRefEngine<Thing>?)null).HasValue());
    }
}
