/*
 * Runs one unit through a stepped world and checks the pictures it leaves behind: they stand
 * still, fade, are used again and go when the unit is destroyed. The phases share that unit, and
 * their order matters, since the count from the first run is the measure for the second.
 */
using Art;
using Engine;

namespace KalnClient.Tests;

public sealed class AfterImageTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    private static AfterImage[] Seen => [.. SceneObject.FindAll<AfterImage>().Where(it => it.IsSeen)];

    /// <summary>However long somebody runs, only so many are made, and none outlives him.</summary>
    [Fact]
    public void PicturesStayWhereTheUnitWasAndFade()
    {
        var unit = UnitArt.Model(UnitArt.Look("kelvaBrindle"));
        var images = unit.Add<SpawnAfterImage>();
        Run(30, 1);
        var (last, amount) = (Seen.Max(it => it.Transform.Position.X), Seen.Length);
        Assert.InRange(amount, 5, 15);
        images.Enabled = false;
        Run(3, 1);
        // The unit has gone three further by now, so a picture that followed it or was still being
        // made would raise the maximum.
        Assert.Equal(last, Seen.Max(it => it.Transform.Position.X));
        Run(15, 0);
        Assert.Empty(Seen);
        images.Enabled = true;
        Run(30, 1);
        // Faded pictures are counted too, so a second run that made new ones instead of taking up
        // the old would exceed the first count.
        Assert.InRange(SceneObject.FindAll<AfterImage>(inactive: true).Length, amount, amount + 1);
        EngineObject.Destroy(unit);
        _world.Step(1 / 30f);
        Assert.Empty(SceneObject.FindAll<AfterImage>(inactive: true));

        void Run(int frames, float step)
        {
            for (var i = 0; i < frames; i++)
            {
                unit.Transform.Position += new Vector3(step, 0, 0);
                _world.Step(1 / 30f);
            }
        }
    }
}
