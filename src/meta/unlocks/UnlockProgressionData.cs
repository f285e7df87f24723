/*
 * Keeps the names in a plain list, which is searched on each question.
 */
namespace KalnMeta;

/// <summary>The features that were unlocked by name.</summary>
public interface IUnlockProgressionData
{
    void Unlock(string feature);
    bool IsUnlocked(string feature);
    void Reset();
}

public class UnlockProgressionData : IUnlockProgressionData, ISavedRecord
{
    public List<string> unlocks = [];

    public void Unlock(string feature)
    {
        // Adds a name only once; the comparison is case-sensitive, so "Pvp" and "pvp" are two
        // entries.
        if (!IsUnlocked(feature)) unlocks.Add(feature);
    }

    public bool IsUnlocked(string feature) => unlocks.Contains(feature);
    public void Reset() => unlocks.Clear();
}
