using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>What a hero's rise in level is good for. Levels by themselves make nobody stronger: they open upgrades and abilities.</summary>
/// <param name="Stats">What the upgrades that it opens give together.</param>
public readonly record struct LevelGains(Level Level, IReadOnlyList<(ItemStat Stat, int Amount)> Stats, bool HasAbility)
{
    public bool IsUseful => HasUpgrades || HasAbility;
    public bool HasUpgrades => Stats is { Count: > 0 };

    /// <summary>What stands before the signs of what it gives.</summary>
    public (string Term, (string, object?)[] Values) Words =>
        HasUpgrades ? ("UI/LevelGains_Upgrades", [("LEVEL", Level)]) : HasAbility ? ("UI/LevelGains_Ability", [("LEVEL", Level)]) : ("", []);

    /// <summary>All of it, for a tooltip.</summary>
    public void Explain(DynamicTooltipDefinition rows)
    {
        var level = Level;
        if (HasUpgrades) rows.AddInfo(text => text.Show("UI/LevelGains_Upgrades", ("LEVEL", level)));
        foreach (var (stat, amount) in Stats ?? []) rows.AddInfo(text => text.Show("UI/LevelGains_Stat", ("AMOUNT", amount), ("STAT", StatChange.LookOf(stat).Name)), textColor: Theme.Color("green+20"));
        if (HasAbility) rows.AddInfo(text => text.Show("UI/LevelGains_Ability", ("LEVEL", level)));
    }

    public static LevelGains Find(IUnitModel unit, IUpgradeProgression upgrades, Level before, Level after)
    {
        var opened =
            from upgrade in unit.GetUpgrades() where !upgrade.Applied && Opens(unit.GetUpgradeLevelRequirement(upgrade.Index))
            group unit.GetUpgradeStat(upgrade.Index) by upgrades.GetUpgrade(upgrade.UpgradeId!).GetItemStat() into stat
            orderby StatNames.STATS_AFFECTED_BY_STAR_LEVEL_BONUS.IndexOf(stat.Key) select (stat.Key, stat.Sum());
        return new(after, [.. opened], new[] { true, false }.Any(isPrimary => Opens(unit.GetXpLevelToUpgradeAbility(isPrimary))));

        bool Opens(Level needed) => needed > before && needed <= after;
    }
}

/// <summary>Signs of a hero's values, each with what it can gain.</summary>
public sealed class StatGains : Behaviour
{
    private const int Most = 3;
    private const float NarrowScale = 0.82f;

    private readonly List<(SceneObject Place, Image Sign, TextLabel Amount)> _parts = [];

    public static StatGains Create(EngineObject parent, float signSize, string style = "number")
    {
        var row = Row(parent, 10);
        row.ChildAlignment = Align.MiddleCenter;
        var it = row.SceneObject.Add<StatGains>();
        for (var i = 0; i < Most; i++)
        {
            var part = Row(row, 3);
            it._parts.Add((part.SceneObject, Sign("heart", "green", part, signSize), Text("", style, part).In("green+20")));
        }
        return it;
    }

    public void Show(IReadOnlyList<(ItemStat Stat, int Amount)>? gains)
    {
        SceneObject.SetActive(gains is { Count: > 0 });
        RectTransform.LocalScale = new(gains?.Count == Most ? NarrowScale : 1);
        for (var i = 0; i < Most; i++)
        {
            var (place, sign, amount) = _parts[i];
            place.SetActive(i < gains?.Count);
            if (i >= gains?.Count || gains == null) continue;
            var look = StatChange.LookOf(gains[i].Stat);
            (sign.Sprite, sign.Color, amount.Text) = (Theme.Icon(look.Sign), Theme.Color(look.Color), $"+{Numbers.Write(gains[i].Amount)}");
        }
    }
}
