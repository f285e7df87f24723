namespace KalnMeta;

/// <summary>Keeps the news up to date.</summary>
public interface INewsfeedManager
{
    /// <summary>Tells states of the news apart.</summary>
    string? NewsfeedManifestHash { get; }

    /// <summary>Which of the news are read. At first what everybody reads.</summary>
    NewsfeedType ActiveNewsfeedType { get; }

    event Action? OnNewsfeedUpdated;

    /// <param name="newsfeedProgression">Knows whether the player may read what is not out yet.</param>
    void Init(INewsfeedProgression newsfeedProgression);

    bool IsEnabled();

    /// <summary>Until then nothing is brought.</summary>
    void Enable();

    /// <summary>Between what everybody reads and what is not out yet, for those who may read that.</summary>
    void ToggleActiveNewsfeedType();

    IReadOnlyList<BlogPost> GetBlogPosts();

    /// <summary>None when there is no such post, or not any more.</summary>
    BlogPost? GetBlogPost(string entryId);

    /// <summary>All of a post as HTML, in the player's language where there is a choice; none when it cannot be read.</summary>
    string? ReadBody(BlogPost post);

    /// <summary>Where the files lie that posts name; none for news without files.</summary>
    string? GetBaseResourcesPath();

    /// <summary>None when the post has no picture that lies in a file.</summary>
    string? GetMainImagePathForEntry(string entryId);

    /// <summary>Brings the current news once more, also when they are there.</summary>
    /// <param name="onNewsfeedReady">Called in any case; at once when there is nothing to bring.</param>
    void ForceDownload(Action? onNewsfeedReady);

    /// <summary>Posts that the home screen announces.</summary>
    List<HeadlineDTO> GetHeadlines();
}
