/*
 * Covers how content files reach the game: read or copied from what was shipped, or downloaded
 * from a host. Shipped files are read asynchronously, so the test steps a world until the callback
 * has come. The download tests need no world, as one Update settles a queue without hosts and the
 * address is worked out from text alone.
 */
using Engine;
using KalnCore;

namespace KalnClient.Tests;

public class FileRequestsTests
{
    [Fact]
    public void WhatCameWithTheGameIsReadAndCopied()
    {
        const string file = "art/theme.json";
        var copy = Path.Combine(PathHelper.GetPersistentDataPath(), file);
        using World world = new(new(540, 960));
        List<int> lengths = [];
        StreamingAssetsLoad.LoadAsync(file, text => lengths.Add(text.Length));
        Beside.Wait(() => lengths.Count == 1, () => world.Step(1 / 30f));
        StreamingAssetsLoad.LoadAsync("art/none.json", text => lengths.Add(text.Length));
        Beside.Wait(() => lengths.Count == 2, () => world.Step(1 / 30f));
        Copy(skipIfPresent: false);
        // A missing file is still answered, with an empty text of length 0, so whoever waits for
        // the callback is not left hanging.
        Assert.Equal([File.ReadAllText(copy).Length, 0], lengths);
        File.WriteAllText(copy, "own");
        Copy(skipIfPresent: true);
        // The player's existing copy is kept when skipIfPresent is set; the next call overwrites
        // it.
        Assert.Equal("own", File.ReadAllText(copy));
        Copy(skipIfPresent: false);
        Assert.Equal(lengths[0], File.ReadAllText(copy).Length);
        File.Delete(copy);

        static void Copy(bool skipIfPresent)
        {
            // The copying advances only while its enumerator is moved, hence the empty loop that
            // runs it to its end.
            for (var copying = StreamingAssetsLoad.LoadToPersistentData([file], skipIfPresent); copying.MoveNext();) { }
        }
    }

    /// <summary>The start waits for some of them.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void WithoutAHostNothingIsWaitedFor(bool foreground)
    {
        QueuedFileDownloader downloader = new(new FileWebRequester([]), static () => 0);
        List<string?> errors = [];
        downloader.Enqueue("config/a.json", "a.json", foreground, error => errors.Add(error?.errorCode));
        downloader.Update();
        // An empty host list fails on the first Update, with one error, whether or not the file
        // was wanted in the foreground.
        Assert.Equal([TransportErrors.Unreachable], errors);
        Assert.False(downloader.IsBusy);
    }

    /// <summary>
    /// A bare host name gets https, a given scheme is kept, a closing slash is not doubled, and a
    /// folder stays a plain path.
    /// </summary>
    [Theory]
    [InlineData("content.example.org", "https://content.example.org/config/GameConfig.7.json")]
    [InlineData("http://localhost:8080/", "http://localhost:8080/config/GameConfig.7.json")]
    [InlineData("/srv/content", "/srv/content/config/GameConfig.7.json")]
    public void AHostIsAskedSecurelyUnlessItSaysOtherwise(string host, string url) =>
        Assert.Equal(url, ContentHost.GetUrl(host, GameConfigDownloadUrl.GetPath("7")));
}
