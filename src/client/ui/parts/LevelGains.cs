using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>What new levels bring to a hero. Levels by themselves raise no statistic, but they unlock upgrades and higher abilities.</summary>
/// <param name="HasAbility">Whether an ability can be upgraded at this level.</param>
public readonly record struct LevelGains(Level Level, IReadOnlyList<LevelGains.Place> Upgrades, bool HasAbility)
{
    /// <param name="Amount">How much the upgrade will raise its statistic.</param>
    /// <param name="IsReady">Whether the player has the upgrade.</param>
    public readonly record struct Place(int Index, IUpgradeModel Upgrade, int Amount, bool IsReady);

    public bool IsUseful => HasUpgrades || HasAbility;
    public bool HasUpgrades => Upgrades is { Count: > 0 };

    /// <summary>A short text about what the hero can use now. When no upgrade can be applied yet, it tells how many are missing.</summary>
    public (string Term, (string, object?)[] Values) Headline =>
        !HasUpgrades ? HasAbility ? ("UI/BattleEndScreen_LevelUp_Ability", []) : ("", [])
        : Upgrades.Count(place => place.IsReady) is > 0 and var ready ? ("UI/BattleEndScreen_LevelUp_Upgrades", [("COUNT", ready)])
        : ("UI/BattleEndScreen_LevelUp_Missing", [("COUNT", Upgrades.Count)]);

    /// <summary>The text above pictures of unlocked upgrades.</summary>
    public static (string Term, (string, object?)[] Values) TellReady(IReadOnlyList<Place> places) => places.Count(place => place.IsReady) switch
    {
        0 => ("UI/LevelGains_Missing", []),
        var ready when ready == places.Count => ("UI/LevelGains_Ready", []),
        var ready => ("UI/LevelGains_SomeReady", [("READY", ready), ("COUNT", places.Count)]),
    };

    /// <summary>All unlocked upgrades that were not applied yet, by hero, also those of earlier levels. Upgrades that the player has come first.</summary>
    /// <remarks>A single upgrade that several heroes could use is only marked as ready for the one that is nearest to the next rank.</remarks>
    public static Dictionary<string, List<Place>> FindOpen(IEnumerable<IUnitModel> units, UserProgression player)
    {
        UpgradeClaims claims = new(player);
        return units.OrderBy(unit => claims.GetMissing(unit.Id)).ToDictionary(unit => unit.Id, unit => Find(unit, player, default, unit.GetXp().CurrentLevel).Upgrades
            .Select(place => place with { IsReady = place.IsReady && claims.TryTake(place.Upgrade.Id) }).OrderByDescending(place => place.IsReady).ToList());
    }

    /// <summary>The text before the upgrades that a level unlocks.</summary>
    public (string Term, (string, object?)[] Values) Words =>
        HasUpgrades ? ("UI/LevelGains_Upgrades", [("LEVEL", Level), ("COUNT", Upgrades.Count)]) : HasAbility ? ("UI/LevelGains_Ability", [("LEVEL", Level)]) : ("", []);

    /// <summary>The text for heroes whose present rank needs no more levels: it tells what further levels are for.</summary>
    public static (string Term, (string, object?)[] Values) LaterWords(IUnitModel unit, UserProgression player) =>
        player.UnitProgression.FindRankThatNeedsMore(unit.Id) is not { } later ? ("UI/HeroDetailsScreen_LevelsBring", [])
        : later.Rank > unit.GetRank() + 1 ? ("UI/LevelGains_Enough", [("RANK", KalnLocalization.Units.RankNameTerm(later.Rank - 1))])
        : ("UI/LevelGains_Later", [("RANK", KalnLocalization.Units.RankNameTerm(later.Rank)), ("LEVEL", later.Level), ("COUNT", later.Upgrades)]);

    /// <summary>Whether the next step brings a new rarity and not only a star.</summary>
    public static bool IsAscent(IUnitModel unit, UserProgression player) =>
        player.UnitProgression.GetRarityForProgressionIndex(unit.GetCurrentProgressionLevel(), unit.Id) != player.UnitProgression.GetRarityForProgressionIndex(unit.GetNextProgressionLevel(), unit.Id);

    /// <summary>The text for a hero at its highest level: which star or rarity allows more levels, and what it needs.</summary>
    public static (string Term, (string, object?)[] Values) StarWords(IUnitModel unit, UserProgression? player)
    {
        var step = IsAscent(unit, player!) ? "Ascent" : "Star";
        if (unit.IsPendingEvolveOrAscent()) return ($"UI/LevelGains_{step}_Ready", []);
        foreach (var cost in unit.GetUnitProgressionChangeCosts() ?? [])
        {
            var missing = cost.Amount - KalnHeroDetailsScreen.GetOwned(unit, cost, player!);
            if (missing <= 0) continue;
            var what = cost.GetResourceType() == ResourceType.gold ? "Gold" : cost.Category is ResourceCategory.Shards or ResourceCategory.Global ? "Shards" : "Orbs";
            return ($"UI/LevelGains_{step}_{what}", [("AMOUNT", missing)]);
        }
        return (step == "Ascent" ? "UI/HeroCard_Ascend" : "UI/BattleEndScreen_Next_Star", []);
    }

    /// <summary>Adds everything that the levels bring to a tooltip.</summary>
    public void Explain(DynamicTooltipDefinition rows)
    {
        var level = Level;
        if (HasUpgrades) rows.AddInfo(text => text.Show("UI/LevelGains_Upgrades_Worn", ("LEVEL", level)));
        foreach (var stat in (Upgrades ?? []).GroupBy(place => place.Upgrade.GetItemStat()).OrderBy(stat => StatNames.STATS_AFFECTED_BY_STAR_LEVEL_BONUS.IndexOf(stat.Key)))
            rows.AddInfo(text => text.Show("UI/LevelGains_Stat", ("AMOUNT", stat.Sum(place => place.Amount)), ("STAT", StatChange.LookOf(stat.Key).Name)));
        if (HasAbility) rows.AddInfo(text => text.Show("UI/LevelGains_Ability", ("LEVEL", level)));
    }

    /// <summary>The next level that brings something; empty while the hero needs the next rank first.</summary>
    public static LevelGains FindNext(IUnitModel unit, UserProgression? player)
    {
        var (now, most) = (unit.GetXp().CurrentLevel, unit.GetXp().MaxLevel);
        for (var level = now + 1; level <= most; level += 1)
            if (Find(unit, player!, now, level) is { IsUseful: true } gains) return gains;
        return default;
    }

    public static LevelGains Find(IUnitModel unit, UserProgression player, Level before, Level after)
    {
        var isReached = after <= unit.GetXp().CurrentLevel;
        var opened =
            from upgrade in unit.GetUpgrades() where !upgrade.Applied && Opens(unit.GetUpgradeLevelRequirement(upgrade.Index))
            select new Place(
                upgrade.Index, player.UpgradeProgression.GetUpgrade(upgrade.UpgradeId!), unit.GetUpgradeStat(upgrade.Index),
                player.ImprovementCalculator.GetForUnitUpgrade(unit.Id, upgrade.Index).Level == ImprovementLevel.Green);
        List<Place> places = [.. opened];
        List<bool> abilities = [.. new[] { true, false }.Where(CanRise)];
        // When several levels were gained, the last ones may bring nothing, so that the last useful one is taken.
        var last = places.Select(place => unit.GetUpgradeLevelRequirement(place.Index)).Concat(abilities.Select(unit.GetXpLevelToUpgradeAbility));
        return new(last.OrderBy(level => level.GetValue()).LastOrDefault(after), places, abilities.Count > 0);

        bool Opens(Level needed) => needed > before && needed <= after;
        bool CanRise(bool isPrimary) => Opens(unit.GetXpLevelToUpgradeAbility(isPrimary))
            && unit.CanAbilityBeUpgraded(isPrimary) is var can && (isReached ? can == OperationRequirements.Ready : can != OperationRequirements.Used);
    }
}

/// <summary>The upgrades that a level unlocks. Those that can be applied now are marked, others still have to be found.</summary>
public sealed class UpgradePlaces : Behaviour
{
    private const int Most = 6;
    private const float Gap = 8, MarkShare = 0.46f;

    private readonly List<(ThingTile Tile, SceneObject Ready)> _places = [];
    private TextLabel _more = null!;
    private float _size;

    public static UpgradePlaces Create(EngineObject parent, float size)
    {
        var row = Row(parent, Gap);
        row.ChildAlignment = Align.MiddleCenter;
        var it = row.SceneObject.Add<UpgradePlaces>();
        it._size = size;
        for (var i = 0; i < Most; i++)
        {
            var place = Shape.New<RectTransform>("Place", "", row).Size(size, size);
            var tile = ThingTile.On(place, size);
            var ready = Panel("badge", place, Align.UpperRight, size * 0.12f, size * 0.12f, size * MarkShare, size * MarkShare);
            Sign("plus", "white", ready, Align.MiddleCenter, 0, 0, size * MarkShare * 0.7f);
            it._places.Add((tile, ready.SceneObject));
        }
        // The label for further upgrades is as wide as an upgrade.
        it._more = Text("", "number.center", row).Size(size, size);
        it._more.FontSize = size * 0.7f;
        return it;
    }

    /// <param name="room">The available width. The upgrades shrink if they need more.</param>
    /// <param name="isMarked">Whether upgrades are marked that can be applied. False where the player can't do that.</param>
    /// <param name="most">The greatest number of upgrades. The number of the others is written behind them.</param>
    public void Show(IReadOnlyList<LevelGains.Place>? places, float room = float.MaxValue, bool isMarked = true, int most = Most)
    {
        var all = places?.Count ?? 0;
        SceneObject.SetActive(all > 0);
        if (all == 0) return;
        var (count, shown) = all > most ? (most, most - 1) : (all, all);
        _more.SceneObject.SetActive(all > shown);
        _more.Text = $"+{all - shown}";
        var width = count * (_size + Gap) - Gap;
        RectTransform.SizeDelta = new(width, _size);
        RectTransform.LocalScale = new(MathF.Min(1, room / width));
        foreach (var (i, (tile, ready)) in _places.Index())
        {
            tile.SceneObject.SetActive(i < shown);
            if (i >= shown) continue;
            tile.Show(places![i].Upgrade, places[i].IsReady);
            ready.SetActive(isMarked && places[i].IsReady);
        }
    }
}
