using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>What a hero's rise in level is good for. Levels by themselves make nobody stronger: they open upgrades and abilities.</summary>
public readonly record struct LevelGains(Level Level, int Upgrades, bool HasAbility)
{
    public bool IsUseful => Upgrades > 0 || HasAbility;

    /// <summary>How to say so.</summary>
    public (string Term, (string, object?)[] Values) Words =>
        Upgrades > 0 ? ("UI/HeroDetailsScreen_LevelsBring_Upgrades", [("LEVEL", Level), ("AMOUNT", Upgrades)])
        : HasAbility ? ("UI/HeroDetailsScreen_LevelsBring_Ability", [("LEVEL", Level)])
        : ("UI/HeroDetailsScreen_LevelsBring", []);

    public static LevelGains Find(IUnitModel unit, Level before, Level after)
    {
        return new(
            after, unit.GetUpgrades().Count(upgrade => !upgrade.Applied && Opens(unit.GetUpgradeLevelRequirement(upgrade.Index))),
            new[] { true, false }.Any(isPrimary => Opens(unit.GetXpLevelToUpgradeAbility(isPrimary))));

        bool Opens(Level needed) => needed > before && needed <= after;
    }
}
