namespace KalnMeta;

/// <summary>Which tutorials are not to come again in this battle.</summary>
public interface ITutorialStatus
{
    void ResetDisabledTutorials();
    void MarkTutorialAsDisabled(string tutorialId);
}
