namespace KalnMeta;

/// <summary>Keeps the news up to date.</summary>
public interface INewsfeedManager
{
    /// <summary>The hash of the present news, which changes with them.</summary>
    string? NewsfeedManifestHash { get; }

    /// <summary>The kind of news that is shown: the public ones at first, or those that are not published yet.</summary>
    NewsfeedType ActiveNewsfeedType { get; }

    event Action? OnNewsfeedUpdated;

    /// <param name="newsfeedProgression">Knows whether the player may read unpublished news.</param>
    void Init(INewsfeedProgression newsfeedProgression);

    bool IsEnabled();

    /// <summary>Allows downloads. Until then no news are loaded.</summary>
    void Enable();

    /// <summary>Changes between public and unpublished news, for players who may read the latter.</summary>
    void ToggleActiveNewsfeedType();

    IReadOnlyList<BlogPost> GetBlogPosts();

    /// <summary>Null if there is no such post any more.</summary>
    BlogPost? GetBlogPost(string entryId);

    /// <summary>Returns the whole post as HTML, in the player's language if it is available; null if it can't be read.</summary>
    string? ReadBody(BlogPost post);

    /// <summary>Returns the folder of the posts' files; null for news without files.</summary>
    string? GetBaseResourcesPath();

    /// <summary>Null if the post has no picture in a file.</summary>
    string? GetMainImagePathForEntry(string entryId);

    /// <summary>Downloads the current news again, even if they are already there.</summary>
    /// <param name="onNewsfeedReady">Called at the end in any case; at once if there is nothing to download.</param>
    void ForceDownload(Action? onNewsfeedReady);

    /// <summary>Returns the posts that the home screen announces.</summary>
    List<HeadlineDTO> GetHeadlines();
}
