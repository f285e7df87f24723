using System.Diagnostics.CodeAnalysis;

namespace KalnMeta;

/// <summary>The legendary event.</summary>
public interface ILegendaryEventProgression
{
    bool GetVisibleLiveEventComponent([NotNullWhen(true)] out LegendaryHeroEventDataModule? moduleData);
    bool IsUnlockableUnit(string unitId);
}
