/*
 * Plays a sheen over an image and checks that the image has its own material again, whether the
 * light runs to its end or the object is switched off meanwhile.
 */
using Art;
using Engine;

namespace KalnClient.Tests;

public sealed class UiEffectsTests : IDisposable
{
    readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Images are used again for other things, whose own material must not be lost.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Light_that_runs_over_an_image_leaves_it_as_it_was(bool goesMeanwhile)
    {
        var image = new SceneObject("Picture").Add<Image>();
        image.Material = Materials.Grey;
        var sheen = image.SceneObject.Add<UiEffectsSheen>();
        sheen.TargetImage = image;
        sheen.PlayOnce(0.2f);
        Step(0.1f);
        Assert.Same(Materials.Grey, image.Material);
        Step(0.3f);
        Assert.NotSame(Materials.Grey, image.Material);
        if (goesMeanwhile) image.SceneObject.SetActive(false);
        else Step(1);
        Assert.Same(Materials.Grey, image.Material);
    }

    void Step(float seconds)
    {
        // The bound lies above zero so that a rounding rest adds no step: 0.3 gives three steps of
        // 0.1.
        for (; seconds > 0.01f; seconds -= 0.1f) _world.Step(0.1f);
    }
}
