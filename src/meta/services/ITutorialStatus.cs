namespace KalnMeta;

/// <summary>Remembers which tutorials the player has seen, and which are switched off for this battle.</summary>
public interface ITutorialStatus
{
    bool WasTutorialAlreadyShown(string tutorialId);
    void MarkTutorialAsShown(string tutorialId);

    /// <returns>Whether it had been shown before.</returns>
    bool CheckAndSetIfTutorialWasShown(string tutorialId);
    bool IsTutorialDisabled(string tutorialId);
    void MarkTutorialAsDisabled(string tutorialId);
    void ResetDisabledTutorials();
}
