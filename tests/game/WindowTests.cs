using System.Diagnostics;

namespace Kaln.Tests;

/// <summary>Opens the real window as a player does, and looks at what it shows.</summary>
[Trait("Category", "Slow")]
public class WindowTests
{
    private static (int Status, string Errors) Play(params string[] words) => PlayOn(null, words);

    private static (int Status, string Errors) PlayOn(string? display, params string[] words)
    {
        var start = new ProcessStartInfo(Path.Combine(Folders.Root, "play"), words) { RedirectStandardError = true };
        if (display is not null) start.Environment["DISPLAY"] = display;
        using var play = Process.Start(start)!;
        var errors = play.StandardError.ReadToEnd();
        play.WaitForExit();
        return (play.ExitCode, errors);
    }

    /// <summary>No bars beside it, nothing beyond its edges, and nothing pulled out of shape.</summary>
    [Theory]
    [InlineData(540, 960, 1400, 1000)]
    [InlineData(1400, 1000, 540, 960)]
    [InlineData(540, 960, 270, 480)]
    public void TheLastPictureFillsAWindowOfAnotherSize(int width, int height, int newWidth, int newHeight)
    {
        var part = Draw.Painter.Covering(new(width, height), new(newWidth, newHeight));
        Assert.Equal((float)newWidth / newHeight, part.Width / part.Height, 0.001f);
        Assert.Equal((width / 2f, height / 2f), (part.Center.X, part.Center.Y));
        Assert.Equal(0, MathF.Min(part.X, part.Y), 0.01f);
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 720)]
    public void TitleIsDrawnInAnyShapeOfWindow(int width, int height)
    {
        var file = Path.Combine(Path.GetTempPath(), $"kaln-{Guid.NewGuid():N}.png");
        try
        {
            var run = Play("--capture", file, "--frames", "2", "--size", $"{width}x{height}");
            Assert.True(run.Status == 0, run.Errors);
            Assert.Equal("", run.Errors);
            var picture = Picture.Load(file);
            Assert.Equal((width, height), (picture.Width, picture.Height));
            // The letters stand bright on a dark sky in the upper quarter; the hero's blue armour is below.
            Assert.InRange(picture.Share(0.05f, 0.25f, c => c.R > 225 && c.G > 205 && c.B > 150), 0.01f, 0.5f);
            Assert.InRange(picture.Share(0.05f, 0.25f, c => c.R < 150 && c.B > c.G * 1.3f), 0.3f, 0.99f);
            Assert.InRange(picture.Share(0.4f, 0.8f, c => c.B > 150 && c.R < 90), 0.02f, 0.9f);
        }
        finally { File.Delete(file); }
    }

    [Fact]
    public void APictureThatCannotBeWrittenIsAFailure()
    {
        var run = Play("--capture", "/dev/null/title.png", "--frames", "1");
        Assert.Equal(1, run.Status);
        Assert.Contains("--capture can't write into /dev/null: ", run.Errors);
    }

    /// <summary>The terminal may be closed by then, or the disk full. Results that are lost are a failure all the same, unless nobody wants more of them.</summary>
    [Theory, InlineData("nonsense 2>/dev/full", 2), InlineData("--version >/dev/full", 1), InlineData("battles --count 1000000 | head -n 1", 0)]
    public void WhatNobodyCanReadStopsNothing(string words, int status)
    {
        using var play = Process.Start("bash", ["-o", "pipefail", "-c", $"timeout 600 \"$0\" {words}", Path.Combine(Folders.Root, "play")]);
        play.WaitForExit();
        Assert.Equal(status, play.ExitCode);
    }

    /// <summary>On a machine that has no libraries: as somebody who may install nothing, while another program holds the lock for a moment and for good, and without a network.</summary>
    [Theory]
    [InlineData("id() { echo 1000; }", 1, "^the window needs these libraries: libGL.so.1 libX11.so.6. Install them with: sudo .* libx11-6.* xvfb\n$")]
    [InlineData("apt-get() { [ $tries = 2 ] || locked; }", 0, "^play: installing system libraries\nplay: waiting for [^\n]*: process 7 \\(other\\)\nplay: waiting for [^\n]*\n$")]
    [InlineData("apt-get() { locked; }", 1, "\nplay: that failed:\n  Could not get lock /lock. It is held by process 7 \\(other\\)\nthe window needs")]
    [InlineData("apt-get() { echo \"E: Failed to fetch http://it/$2  No way to 'it'\" >&2; return 100; }", 1, "\nplay: that failed:\n  No way to 'it'\nthe window needs")]
    public void WhatAWindowLacksIsInstalledOrToldWithTheReason(string machine, int status, string told)
    {
        const string bare = "ldconfig() { :; }; id() { echo 0; }; sleep() { :; }; locked() { echo 'E: Could not get lock /lock. It is held by process 7 (other)' >&2; return 100; }; ";
        ProcessStartInfo start = new("bash", ["-c", $"{bare}{machine}; export -f $(compgen -A function); \"$0\" window play 2>&1", Path.Combine(AppContext.BaseDirectory, "set-up.sh")]) { RedirectStandardOutput = true };
        using var run = Process.Start(start)!;
        Assert.Matches(told, run.StandardOutput.ReadToEnd());
        run.WaitForExit();
        Assert.Equal(status, run.ExitCode);
    }

    [Fact]
    public void WithoutADisplayOneLineSaysSo()
    {
        var run = PlayOn(":9999");
        Assert.Equal((1, "play: the window cannot open: there is no display :9999"), (run.Status, run.Errors.TrimEnd()));
    }
}
