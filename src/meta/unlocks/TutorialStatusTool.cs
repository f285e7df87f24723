namespace KalnMeta;

/// <summary>Remembers which tutorials were shown, in the player's state. Tutorials that are switched off are only remembered here, for the running battle.</summary>
/// <param name="takeOldMark">Older games saved on the device which tutorials were shown. Returns whether such a mark exists, and removes it.</param>
public sealed class TutorialStatusTool(IFeatureUnlocker featureUnlocker, Func<string, bool>? takeOldMark = null) : ITutorialStatus
{
    private readonly HashSet<string> _disabledTutorials = [];

    public bool WasTutorialAlreadyShown(string tutorialId)
    {
        var isSeen = featureUnlocker.HasSeenTutorial(tutorialId);
        if (takeOldMark?.Invoke(CreatePlayerPrefsTutorialKey(tutorialId)) != true) return isSeen;
        if (!isSeen) featureUnlocker.MarkTutorialAsSeen(tutorialId);
        return true;
    }

    public static string CreatePlayerPrefsTutorialKey(string tutorialId) => "kaln.Tutorial." + tutorialId;

    public void MarkTutorialAsShown(string tutorialId) => featureUnlocker.MarkTutorialAsSeen(tutorialId);

    public bool CheckAndSetIfTutorialWasShown(string tutorialId)
    {
        bool wasShown = WasTutorialAlreadyShown(tutorialId);
        if (!wasShown) MarkTutorialAsShown(tutorialId);
        return wasShown;
    }

    public bool IsTutorialDisabled(string tutorialId) => _disabledTutorials.Contains(tutorialId);
    public void MarkTutorialAsDisabled(string tutorialId) => _disabledTutorials.Add(tutorialId);
    public void ResetDisabledTutorials() => _disabledTutorials.Clear();
}

public static class TutorialStatusExtensions
{
    /// <returns>The id of the tutorial; null if there is none or it must not be shown again.</returns>
    public static string? GetIfAvailable(this ITutorialStatus status, string? tutorialId) =>
        string.IsNullOrEmpty(tutorialId) || status.WasTutorialAlreadyShown(tutorialId) || status.IsTutorialDisabled(tutorialId) ? null : tutorialId;
}
