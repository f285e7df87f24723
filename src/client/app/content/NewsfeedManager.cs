/*
 * Fetches the news, stores them and serves them to the game. UpdateManifestHash names the wanted
 * version of a newsfeed, and after Enable the manager starts a download if it differs from the one
 * shown. NewsfeedDownloader brings the list of posts, then the files that are missing on disk,
 * saves the list and hands it back. The manager keeps it in memory and raises OnNewsfeedUpdated;
 * its queries leave out posts whose files are not all there.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The paths of the news.</summary>
/// <param name="folder">The folder, relative to the data folder.</param>
public sealed class NewsfeedPaths(string folder = "")
{
    private const string Folder = "newsfeed";

    /// <summary>
    /// Each type has its own list, but all types share the resources folder, so a file used by two
    /// of them is stored once.
    /// </summary>
    public string FeedOf(NewsfeedType type) => Path.Combine(folder, Folder, $"{type.GetName()}.json");
    public string Resources => SaveLoad.fullFilenameResolver.GetFullFilename(Path.Combine(folder, Folder, "resources"));
    public string ResourceOf(string name) => Path.Combine(Resources, name);
}

public sealed class NewsfeedVersionManager(NewsfeedPaths paths, IKalnLogger logger)
{
    public Newsfeed? Load(NewsfeedType type) => NetworkFile.Read<Newsfeed>(paths.FeedOf(type));

    public void Save(NewsfeedType type, Newsfeed feed)
    {
        // A failed write is only logged, because the newsfeed is still handed on and used from
        // memory.
        if (!NetworkFile.Write(paths.FeedOf(type), ServerJson.ToText(feed))) logger.Log($"The news {feed.manifestHash} are shown only until the game ends", LogTopic.Newsfeed, LogLevel.Warning);
    }
}

/// <summary>Downloads a newsfeed with all files of its posts. It is used only when it is complete.</summary>
public sealed class NewsfeedDownloader(QueuedFileDownloader queue, IFileRequester requester, NewsfeedVersionManager versions, NewsfeedPaths paths, IKalnLogger logger)
{
    private const int TimeoutMs = 20_000;

    /// <param name="done">Called with the newsfeed, or null after an error.</param>
    public void Download(NewsfeedType type, string hash, Action<Newsfeed?> done)
    {
        if (!ContentFileNames.IsSafe(hash))
        {
            done(null);
            return;
        }
        requester.Request($"newsfeed/{type.GetName()}/{hash}.json", null, TimeoutMs, (bytes, error) =>
        {
            Newsfeed? feed = null;
            try
            {
                if (bytes is not null) feed = ServerJson.Read<Newsfeed>(System.Text.Encoding.UTF8.GetString(bytes));
            }
            catch (Exception e) when (ServerJson.IsUnreadable(e))
            {
                error = TransportErrors.New(TransportErrors.InvalidResponse, e.Message);
            }
            // Reached without bytes, with unreadable JSON and with a document that holds just
            // null. All of them end in done(null).
            if (feed is null)
            {
                logger.Log($"The news {hash} could not be brought: {error?.errorCode}", LogTopic.Newsfeed, LogLevel.Warning);
                done(null);
                return;
            }
            // Taken from the request, whatever the document says, because the manager compares it
            // with the hash it asked for.
            feed.manifestHash = hash;
            // Files already on disk are not fetched again. Distinct matters because posts can
            // share a file, which should be queued and counted once.
            var missing = (feed.posts ?? []).SelectMany(GetFiles).Distinct().Where(name => !File.Exists(paths.ResourceOf(name))).ToList();
            // Counted in full before the first request, so that a callback that comes early can't
            // bring it to zero too soon. With three files it goes 3, 2, 1, 0, and the last
            // callback finishes.
            var left = missing.Count;
            // With nothing missing, the loop below doesn't run and no callback would finish.
            if (left == 0) Finish();
            foreach (var name in missing)
            {
                queue.Enqueue($"newsfeed/resources/{name}", paths.ResourceOf(name), foreground: true, failure =>
                {
                    // Without the hash the news count as incomplete, so they are requested again.
                    if (failure is not null) feed.manifestHash = null;
                    // Failed files count down too; otherwise a single one would keep done from
                    // being called.
                    if (--left == 0) Finish();
                });
            }

            void Finish()
            {
                // An incomplete newsfeed is saved and handed on as well, but with a null hash.
                versions.Save(type, feed);
                done(feed);
            }
        });
    }

    /// <summary>The files of a post. Invalid names are left out, because they can never be shown.</summary>
    public static IEnumerable<string> GetFiles(BlogPost post) => new[] { post.mainImageFileName, post.mainBodyFileName }.Concat(post.resources ?? []).OfType<string>().Where(ContentFileNames.IsSafe);
}

/// <summary>Knows the latest news.</summary>
public sealed class NewsfeedManager(NewsfeedDownloader downloader, NewsfeedVersionManager versionManager, NewsfeedPaths paths, ITimeSource timeSource) : INewsfeedManager, INewsfeedManifests
{
    private const int MostTries = 5;

    private readonly Dictionary<NewsfeedType, string> _hashes = [];
    /// <summary>
    /// A null entry means that the disk was searched without a result, so that GetFeed doesn't read
    /// it again at each call.
    /// </summary>
    private readonly Dictionary<NewsfeedType, Newsfeed?> _feeds = [];

    /// <summary>The number of attempts for each newsfeed. The server names the same news again and again, so a failed one waits for the next start.</summary>
    private readonly Dictionary<string, int> _tries = [];
    private bool _isDownloading;
    private INewsfeedProgression? _newsfeedProgression;
    /// <summary>
    /// Until Enable is called, hashes are only remembered. Both Enable and UpdateManifestHash try
    /// to start the download, so either may come first.
    /// </summary>
    private bool _isEnabled;

    public NewsfeedType ActiveNewsfeedType { get; private set; }
    public string? NewsfeedManifestHash => Feed?.manifestHash;

    public event Action? OnNewsfeedUpdated;

    /// <summary>There may be no unpublished news, so the published ones are used instead.</summary>
    private Newsfeed? Feed => GetFeed(ActiveNewsfeedType) ?? GetFeed(NewsfeedType.Production);

    private Newsfeed? GetFeed(NewsfeedType type)
    {
        if (!_feeds.TryGetValue(type, out var feed)) _feeds[type] = feed = versionManager.Load(type);
        return feed;
    }

    public void Init(INewsfeedProgression newsfeedProgression) => _newsfeedProgression = newsfeedProgression;
    public bool IsEnabled() => _isEnabled;

    public void Enable()
    {
        _isEnabled = true;
        DownloadIfNew();
    }

    public void UpdateManifestHash(NewsfeedType type, string hash)
    {
        _hashes[type] = hash;
        DownloadIfNew();
    }

    /// <summary>
    /// Looks at the disk at each call, so a post appears as soon as its last file is there. Invalid
    /// file names don't hide a post, because GetFiles leaves them out.
    /// </summary>
    public IReadOnlyList<BlogPost> GetBlogPosts() => [.. (Feed?.posts ?? []).Where(post => NewsfeedDownloader.GetFiles(post).All(name => File.Exists(paths.ResourceOf(name))))];
    public BlogPost? GetBlogPost(string entryId) => GetBlogPosts().FirstOrDefault(post => post.entryId == entryId);

    public List<HeadlineDTO> GetHeadlines() => GetHeadlines(GetBlogPosts(), timeSource, words => words);

    /// <param name="read">Returns the text for a term or a text in a post.</param>
    internal static List<HeadlineDTO> GetHeadlines(IEnumerable<BlogPost> posts, ITimeSource time, Func<string, string> read)
    {
        var now = time.GetServerTimeUtcAsDateTime();
        // A headline without an end date has no limit. One with a date is gone as soon as that
        // moment is reached.
        return [.. posts.Where(post => post.isHeadline && (!post.HasHeadlineDate() || post.HeadlineUntilDateParsed > now)).Select(post => new HeadlineDTO
        {
            headline = read(post.title ?? ""), subheadline = read(post.description ?? ""), category = HeadlineCategory.Community, data = new DoduvAdoHeadlineData(post.entryId), name = post.entryId,
        })];
    }

    public string? ReadBody(BlogPost post)
    {
        if (post.mainBodyFileName is not { } name || !ContentFileNames.IsSafe(name)) return null;
        try
        {
            return File.ReadAllText(paths.ResourceOf(name));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // A body that can't be read is treated like a missing one, so callers need to handle
            // only null.
            return null;
        }
    }

    public string? GetBaseResourcesPath() => paths.Resources;
    public string? GetMainImagePathForEntry(string entryId) => GetBlogPost(entryId)?.mainImageFileName is { } name && ContentFileNames.IsSafe(name) ? paths.ResourceOf(name) : null;

    public void ToggleActiveNewsfeedType()
    {
        // Must change before DownloadIfNew, which works on the active type. The event below is
        // raised at once, and again when a download brings a newsfeed.
        ActiveNewsfeedType = GetNextType(ActiveNewsfeedType, _newsfeedProgression);
        DownloadIfNew();
        OnNewsfeedUpdated?.Invoke();
    }

    /// <summary>
    /// Preview is reached only from Production and only with permission; without a player it counts
    /// as forbidden. From Preview it always goes back.
    /// </summary>
    internal static NewsfeedType GetNextType(NewsfeedType type, INewsfeedProgression? player) =>
        type == NewsfeedType.Production && player?.IsPreviewAllowed() == true ? NewsfeedType.Preview : NewsfeedType.Production;

    public void ForceDownload(Action? onNewsfeedReady)
    {
        // Skips the checks of DownloadIfNew, so it also works before Enable, after too many tries
        // and for news already shown.
        if (_hashes.TryGetValue(ActiveNewsfeedType, out var hash)) Download(hash, onNewsfeedReady);
        else onNewsfeedReady?.Invoke();
    }

    private void DownloadIfNew()
    {
        // A newsfeed with failed files has a null hash, so it differs from the wanted one and is
        // tried again the next time its hash is named. After five tries for a hash, this method no
        // longer requests it.
        if (!_isEnabled || _isDownloading || !_hashes.TryGetValue(ActiveNewsfeedType, out var hash) || hash == NewsfeedManifestHash || _tries.GetValueOrDefault(hash) == MostTries) return;
        // Counted before the result is known, so successful and failed tries both count.
        _tries[hash] = _tries.GetValueOrDefault(hash) + 1;
        Download(hash, null);
    }

    private void Download(string hash, Action? then)
    {
        // Remembered because the player may switch the type while the download runs; the result
        // still belongs to this one.
        var type = ActiveNewsfeedType;
        _isDownloading = true;
        downloader.Download(type, hash, feed =>
        {
            // Reset before the event and the callback, so that a download started from them isn't
            // held back.
            _isDownloading = false;
            // After an error the previous newsfeed stays in use, but the callback still runs.
            if (feed is not null)
            {
                _feeds[type] = feed;
                OnNewsfeedUpdated?.Invoke();
            }
            then?.Invoke();
            // Another newsfeed may have been requested meanwhile.
            if (type != ActiveNewsfeedType || hash != _hashes.GetValueOrDefault(type)) DownloadIfNew();
        });
    }
}
