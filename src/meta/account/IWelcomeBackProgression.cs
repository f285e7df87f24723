namespace KalnMeta;

/// <summary>The event for players who return.</summary>
public interface IWelcomeBackProgression
{
    int GetNumberOfFinishedQuests();
}
