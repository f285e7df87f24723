/*
 * Checks that CheatContainer shows an object only while cheat mode is on, following changes
 * through its settings.
 */
using Engine;

namespace KalnClient.Tests;

public sealed class CheatContainerTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void CheatsComeAndGoWithTheirMode()
    {
        Settings settings = new() { AllowCheatMode = true };
        SceneObject place = new("Cheats");
        CheatContainer.Show(place, settings);
        Assert.False(place.ActiveSelf);
        settings.SetCheatMode(true);
        Assert.True(place.ActiveSelf);
        EngineObject.DestroyNow(place);
        // The settings outlive the object, and a change after its end must not throw.
        settings.SetCheatMode(false);
    }
}
