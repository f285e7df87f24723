namespace KalnMeta;

/// <summary>Keeps the news up to date.</summary>
public interface INewsfeedManager
{
    IReadOnlyList<BlogPost> GetBlogPosts();
}

public class BlogPost
{
    public string entryId = "";
    public string? publishDate;
    public string? headlineUntilDate;
    public string? title;
    public bool isHeadline;
    public string? mainImageFileName;
    public string? mainBodyFileName;
    public string? description;
    public List<string>? resources;
}
