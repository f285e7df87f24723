/*
 * Tests small extensions of the engine: overlap of rectangles, handling of destroyed components,
 * and the release of a key, each in a world of its own.
 */
using Engine;

namespace KalnClient.Tests;

public sealed class ExtensionsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// At 0.9 and 0.9 a corner of 0.1 by 0.1 is shared; at -1.5 a gap of 0.5 remains.
    /// </summary>
    [Theory]
    [InlineData(1, 0, false)] // they only touch
    [InlineData(0.9f, 0.9f, true)]
    [InlineData(-1.5f, 0, false)]
    [InlineData(float.NaN, 0, false)]
    public void RectanglesOverlapWhereTheyShareAnArea(float x, float y, bool overlap)
    {
        var (one, other) = (Square(0, 0), Square(x, y));
        // Asked both ways, as the order must not matter.
        Assert.Equal((overlap, overlap), (one.OverlapsNoValidation(other), other.OverlapsNoValidation(one)));

        static Vector3[] Square(float x, float y) => [new(x, y, 0), new(x, y + 1, 0), new(x + 1, y + 1, 5), new(x + 1, y, 0)];
    }

    [Fact]
    public void WhatIsDestroyedIsMissing()
    {
        var (above, below) = (new SceneObject("Above", typeof(Canvas)), new SceneObject("Below", typeof(Image)));
        below.Transform.SetParent(above.Transform, false);
        // Switched off so that the search has to pass through an inactive parent.
        above.SetActive(false);
        var image = below.Get<Image>()!;
        Assert.True(image.IsUsingDefaultMaterial());
        image.Material = Art.Materials.Grey;
        Assert.False(image.IsUsingDefaultMaterial());
        Assert.Same(above.Get<Canvas>(), image.GetComponentInParentsIncludingInactive<Canvas>());
        Assert.Same(image, image.NullIfDestroyed());
        EngineObject.DestroyNow(below);
        // The variable still holds the object, so only the extension turns it into null.
        Assert.Null(image.NullIfDestroyed());
        Assert.Null(image.GetComponentInParentsIncludingInactive<Canvas>());
    }

    [Fact]
    public void AKeyIsReleasedInOneFrame()
    {
        List<bool> seen = [];
        foreach (var isDown in (bool?[])[true, false, null])
        {
            // Null sends no input, so the third frame shows that the release is not reported
            // twice.
            if (isDown is { } down) Devices.Simulate(Key.A, down);
            _world.Step(0.1f);
            seen.Add(KeyboardInputUtil.GetKeyUp(Key.A));
        }
        Assert.Equal([false, true, false], seen);
    }
}
