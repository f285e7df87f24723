namespace KalnMeta;

/// <summary>Which news the player has seen.</summary>
public interface INewsfeedProgression
{
    int CountSeenPosts(List<string> entryIds);
}
