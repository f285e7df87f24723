using System.Diagnostics;

namespace Kaln.Tests;

/// <summary>The game can be played by taps alone, from a new player's first battle on, and logs no error on the way.</summary>
[Trait("Category", "Slow")]
public class BotTests
{
    // A process of its own: the bot travels in time.
    [Fact]
    public void ThreeBattlesAreATapAway()
    {
        using var play = Process.Start(new ProcessStartInfo(Path.Combine(Folders.Root, "play"), ["bot", "--battles", "3"]) { RedirectStandardError = true })!;
        var errors = play.StandardError.ReadToEnd();
        play.WaitForExit();
        Assert.Equal((0, ""), (play.ExitCode, errors));
    }
}
