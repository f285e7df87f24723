/*
 * Keeps the seen posts in a dictionary keyed by entry id, where the mere presence of a key means
 * seen.
 */
namespace KalnMeta;

/// <summary>The news that the player has seen.</summary>
public interface INewsfeedProgressionData
{
    bool HasPost(string entryId);
    void AddPost(string entryId, NewsfeedEntryPlayerDto entry);
    void SyncFromPlayerState(Dictionary<string, NewsfeedEntryPlayerDto>? newsPostDetails);
    void Reset();
}

public class NewsfeedProgressionData : INewsfeedProgressionData, ISavedRecord
{
    public Dictionary<string, NewsfeedEntryPlayerDto> NewsPostDetails = [];

    public bool HasPost(string entryId) => NewsPostDetails.ContainsKey(entryId);
    public void AddPost(string entryId, NewsfeedEntryPlayerDto entry) => NewsPostDetails[entryId] = entry;
    /// <summary>
    /// Keeps the given dictionary itself, not a copy, so AddPost and Reset change the caller's
    /// instance too.
    /// </summary>
    public void SyncFromPlayerState(Dictionary<string, NewsfeedEntryPlayerDto>? newsPostDetails) => NewsPostDetails = newsPostDetails ?? [];
    public void Reset() => NewsPostDetails.Clear();
}
