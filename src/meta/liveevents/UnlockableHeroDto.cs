using KalnBattle;

namespace KalnMeta;

/// <summary>The hero whom an event lets the player unlock.</summary>
public class UnlockableHeroDto
{
    public string heroId = "";
    /// <summary>The one it starts with.</summary>
    public UnitRarity baseRarity;
    /// <summary>The highest that the event leads to.</summary>
    public UnitRarity maxRarity;
}

public class HeroReleaseEventModuleData : LiveEventProgressionDataModule
{
    public UnlockableHeroDto unlockableHero = new();
}

public class LegendaryHeroEventDataModule : LiveEventProgressionDataModule
{
    public UnlockableHeroDto unlockableHero = new();
}
