/*
 * Records which posts the player has seen and tells whether the preview feed may be read. A post
 * seen for the first time is noted in the progression data, reported as a game event and then
 * saved, in that order.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Which news the player has seen.</summary>
public interface INewsfeedProgression
{
    void MarkPostsAsSeen(List<string> entryIds);
    void MarkPostAsSeen(string entryId);
    int CountSeenPosts(List<string> entryIds);

    /// <summary>Whether posts can be read before they are published.</summary>
    bool IsPreviewAllowed();
}

public class NewsfeedProgression(
    INewsfeedProgressionData newsfeedProgressionData, IUnlockProgressionData unlockProgressionData, IUserProgressionSave userProgressionSave,
    IGameEventService gameEventService, IKalnLogger logger, IFeatureUnlocker featureUnlocker) : INewsfeedProgression
{
    private const string PreviewUnlock = "previewDoduvAdo";

    public void MarkPostsAsSeen(List<string> entryIds)
    {
        // Each post that is new here brings its own event and its own save.
        foreach (string entryId in entryIds) MarkPostAsSeen(entryId);
    }

    public void MarkPostAsSeen(string entryId)
    {
        // Without this, showing a post again would replace its entry, and send and save it once
        // more.
        if (HasPostBeenSeen(entryId)) return;
        logger.AddBreadcrumb(LogTopic.Newsfeed, "Marking Newsfeed entry as seen: {0}", entryId);
        newsfeedProgressionData.AddPost(entryId, new());
        gameEventService.UpdateNewsPostDetails(entryId);
        userProgressionSave.Save(UserProgressionSaveType.All);
    }

    public int CountSeenPosts(List<string> entryIds) => entryIds.Count(HasPostBeenSeen);

    /// <summary>
    /// Either is enough: an unlock in the player's own progress or the feature toggle.
    /// </summary>
    public bool IsPreviewAllowed() => unlockProgressionData.IsUnlocked(PreviewUnlock) || featureUnlocker.IsFeatureToggleEnabled(FeatureToggle.AllowPreviewNewsfeed);
    public bool HasPostBeenSeen(string entryId) => newsfeedProgressionData.HasPost(entryId);
}
