using Engine;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The hero whose shards a place brings at the moment.</summary>
public sealed class FeaturedHeroPreviewWidget : Behaviour
{
    /// <summary>The name of a place in the configuration.</summary>
    public const string Orders = "laundrylist";
    private const float Size = 84;

    private WidgetList<RewardWidget> _tile = null!;
    private TextLabel _words = null!;

    /// <summary>Whether shards of other heroes can be won there as well.</summary>
    internal bool IsOneOfMany { get; set; }

    /// <summary>The tile has no amount, so that it fits among other widgets.</summary>
    internal static readonly RewardWidget.Options Look = new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount, HideGreenDot = true };

    public static FeaturedHeroPreviewWidget Create(IWidgetOwner owner, EngineObject parent)
    {
        var row = Row(parent, 14, "pill");
        (row.Padding, row.ChildAlignment) = (new(8, 22, 6, 6), Align.MiddleLeft);
        var it = row.SceneObject.Add<FeaturedHeroPreviewWidget>();
        it._tile = new(owner, Row(row), Size, Size);
        it._words = Text("", "caption", row);
        return it;
    }

    /// <returns>Null when the place features no hero.</returns>
    public static Reward? Find(string place) => Globals.Get()?.globalValues?.featuredHeroes?.GetValueOrDefault(place) is { } unit ? ShardOf(unit) : null;

    /// <returns>The shards of the first hero among the rewards, which can be a whole hero or its shards; null when there is none.</returns>
    public static Reward? Find(IEnumerable<PossibleReward> possibleRewards) =>
        possibleRewards.Select(it => it.Reward).FirstOrDefault(it => it?.IsHeroReward() == true || it?.IsResourceReward(ResourceCategory.Shards) == true) is { Id: { } unit } ? ShardOf(unit) : null;

    /// <summary>Shows the hero. Has to be called once after the owner has returned its widgets to the pool.</summary>
    public void Show(string place) => Show(Find(place));

    public void ShowUnit(string? unitId) => Show(string.IsNullOrEmpty(unitId) ? null : ShardOf(unitId));

    private void Show(Reward? hero)
    {
        SceneObject.SetActive(hero != null);
        if (hero == null) return;
        _tile.Add().Show(ShardOf(hero.Id!), Look, LootSource.Chance);
        _words.Say(IsOneOfMany ? "UI/FeaturedHero_AmongOthers" : "UI/FeaturedHero", ("HERO", KalnLocalization.Units.UnitShortNameTerm(hero.Id!)));
    }

    private static Reward ShardOf(string unitId) => Reward.ForResource(ResourceCategory.Shards, unitId, 1);
}
