/*
 * Offers news from the content through the same interface as downloaded news, without any request
 * or file. Read turns the posts into BlogPosts that hold terms instead of texts, and the terms are
 * translated only when a headline or body is asked for. Take replaces all posts and then raises
 * the update event.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The news of a game without a server, which are a part of the content. Their texts are terms, so that they follow the language.</summary>
public sealed class LocalNews(IReadOnlyList<NewsPostDto> posts, ITimeSource time) : INewsfeedManager
{
    private IReadOnlyList<BlogPost> _posts = Read(posts);
    private INewsfeedProgression? _newsfeedProgression;

    public string? NewsfeedManifestHash => null;
    public NewsfeedType ActiveNewsfeedType { get; private set; }

    public event Action? OnNewsfeedUpdated;

    public void Init(INewsfeedProgression newsfeedProgression) => _newsfeedProgression = newsfeedProgression;
    public bool IsEnabled() => true;
    public void Enable() { }

    public void ToggleActiveNewsfeedType()
    {
        // Stays at Production until Init has supplied a player who may see the preview.
        ActiveNewsfeedType = NewsfeedManager.GetNextType(ActiveNewsfeedType, _newsfeedProgression);
        OnNewsfeedUpdated?.Invoke();
    }

    public void Take(IReadOnlyList<NewsPostDto> posts)
    {
        _posts = Read(posts);
        OnNewsfeedUpdated?.Invoke();
    }

    public IReadOnlyList<BlogPost> GetBlogPosts()
    {
        var now = time.GetServerTimeUtcAsDateTime();
        // Checked at each call, so a post appears once its date is reached. One dated tomorrow is
        // shown only in Preview.
        return [.. _posts.Where(post => post.PublishDateParsed <= now || ActiveNewsfeedType == NewsfeedType.Preview)];
    }

    public BlogPost? GetBlogPost(string entryId) => GetBlogPosts().FirstOrDefault(post => post.entryId == entryId);
    /// <summary>
    /// The field holds a term here, not a file name.
    /// </summary>
    public string? ReadBody(BlogPost post) => post.mainBodyFileName is { } term ? KalnLocalization.Translate(term) : null;
    public string? GetBaseResourcesPath() => null;
    public string? GetMainImagePathForEntry(string entryId) => null;
    public void ForceDownload(Action? onNewsfeedReady) => onNewsfeedReady?.Invoke();

    /// <summary>
    /// Without a translation, the term itself is shown.
    /// </summary>
    public List<HeadlineDTO> GetHeadlines() => NewsfeedManager.GetHeadlines(GetBlogPosts(), time, words => KalnLocalization.Translate(words) ?? words);

    /// <summary>
    /// A post is a headline exactly if it has an end date. The id p1 gives the title term
    /// News/p1_title.
    /// </summary>
    private static List<BlogPost> Read(IReadOnlyList<NewsPostDto> posts) => [.. posts.Select(post => new BlogPost
    {
        entryId = post.id, publishDate = post.date, headlineUntilDate = post.headlineUntil, isHeadline = post.headlineUntil != null, mainImageFileName = post.picture,
        title = $"News/{post.id}_title", description = $"News/{post.id}_description", mainBodyFileName = $"News/{post.id}_body",
    })];
}
