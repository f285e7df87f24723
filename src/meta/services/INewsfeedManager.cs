namespace KalnMeta;

/// <summary>Keeps the news up to date.</summary>
public interface INewsfeedManager
{
    IReadOnlyList<BlogPost> GetBlogPosts();

    /// <summary>Posts that the home screen announces.</summary>
    List<HeadlineDTO> GetHeadlines();
}
