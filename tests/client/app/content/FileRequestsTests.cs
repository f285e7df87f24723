namespace KalnClient.Tests;

public class FileRequestsTests
{
    /// <summary>The start waits for some of them.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void WithoutAHostNothingIsWaitedFor(bool foreground)
    {
        QueuedFileDownloader downloader = new(new FileWebRequester([]), static () => 0);
        List<string?> errors = [];
        downloader.Enqueue("config/a.json", "a.json", foreground, error => errors.Add(error?.errorCode));
        downloader.Update();
        Assert.Equal([TransportErrors.Unreachable], errors);
        Assert.False(downloader.IsBusy);
    }

    [Theory]
    [InlineData("content.example.org", "https://content.example.org/config/GameConfig.7.json")]
    [InlineData("http://localhost:8080/", "http://localhost:8080/config/GameConfig.7.json")]
    [InlineData("/srv/content", "/srv/content/config/GameConfig.7.json")]
    public void AHostIsAskedSecurelyUnlessItSaysOtherwise(string host, string url) =>
        Assert.Equal(url, ContentHost.GetUrl(host, GameConfigDownloadUrl.GetPath("7")));
}
