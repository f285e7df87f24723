/*
 * Shows a unit's next star together with the stats, feature and machine abilities that come with
 * it. Show reads the unit while it still stands at the old level, compares that with the next
 * progression level, and evolves it only at the end. Build makes a fixed set of star places and
 * stat rows, which ShowStars and ShowStats then switch on or off for each unit. AbilityGain is the
 * pooled row for one ability and also works out its percentage, which the ascension screen uses
 * too.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnEvolveUnitScreen> evolveUnit => field ??= Create<KalnEvolveUnitScreen>();
}

/// <summary>Celebrates that a hero has won another star, and shows its gains. The star is given as the screen opens.</summary>
public sealed class KalnEvolveUnitScreen : ABaseKalnUnitScreen
{
    private const int AmountOfStarsPerSet = 5;
    private const float StarSize = 96;

    private readonly List<Image> _stars = [], _places = [];
    private readonly List<StatChange> _stats = [];
    private SceneObject _machine = null!;
    private WidgetList<AbilityGain> _abilities = null!;

    /// <param name="isFake">Whether the screen is only a demonstration, and the hero gets no star.</param>
    public void Show(IUnitModel unit, bool isFake)
    {
        Begin(unit);
        var rarity = unit.GetRarity() ?? UnitRarity.Common;
        ShowStars(unit.GetCurrentStarLevel());
        ShowStats(unit.GetStats().ToDictionary(), unit.GetNextProgressionLevelStats().ToDictionary());
        ShowFeature(unit, unit.GetNextProgressionLevel(), rarity);
        _machine.SetActive(unit.IsMachineOfWar());
        // The unit has not been evolved yet, so the gain is worked out for the next progression
        // level, not the current one.
        if (unit.IsMachineOfWar())
            foreach (var ability in unit.GetAbilities()) _abilities.Add().Show(unit, ability, rarity, AbilityGain.Percent(Units, unit, unit.GetNextProgressionLevel()), ShowAbilityTooltip);
        Present(unit.IsMachineOfWar() ? "UI/HeroEvolveScreen_MoWPromotedTitle" : "UI/HeroEvolveScreen_HeroPromotedTitle", rarity, () => SoundPlayer.Instance?.OnHeroPromote());
        // Must stay last: the stars, stats and feature above are all worked out from the level
        // before this step.
        if (!isFake) ViewCommandExecutor.EvolveUnit(unit.Id);
    }

    protected override void Build()
    {
        var row = Row(Body, 12);
        row.ChildAlignment = Align.MiddleCenter;
        for (var i = 0; i < AmountOfStarsPerSet; i++)
        {
            var place = Sign("star", "ink", row, StarSize);
            _places.Add(place);
            // The gold star is a child of its place and 16 smaller, 80 against 96, so the place
            // shows as a rim and hiding it hides the star too.
            _stars.Add(Sign("star", "gold", place, Align.MiddleCenter, 0, 0, StarSize - 16));
        }
        // One row for each stat that stars can affect, so ShowStats has enough rows even when all
        // of them change.
        for (var i = 0; i < StatNames.STATS_AFFECTED_BY_STAR_LEVEL_BONUS.Length; i++) _stats.Add(StatChange.Create(Body));
        BuildFeature();
        var machine = Stack(Body, 10);
        _machine = machine.SceneObject;
        _abilities = new(this, machine);
    }

    /// <param name="before">The number of stars before: five of one colour, then five of the next, then the legendary ones.</param>
    private void ShowStars(int before)
    {
        // With 9 stars before, 9 >= 10 is false and all five places stay visible, lit or not. With
        // 10, the new star is the first legendary one, and only the places that are lit remain.
        var isLegendary = before >= 2 * AmountOfStarsPerSet;
        var (count, color) = StarLook.Of(before + 1);
        for (var i = 0; i < _stars.Count; i++)
        {
            _places[i].SceneObject.SetActive(!isLegendary || i < count);
            var isThere = i < count;
            _stars[i].SceneObject.SetActive(isThere);
            _stars[i].Color = color;
            // Only the last lit star is the new one: with a count of 3, stars 0 to 2 are lit and
            // star 2 pops.
            if (i == count - 1) _stars[i].Pop(0.55f, 5);
        }
    }

    private void ShowStats(Dictionary<ItemStat, int> now, Dictionary<ItemStat, int> next)
    {
        // Both dictionaries must hold each of these stats, since the indexer throws on a missing
        // key. The rows keep the order of the array.
        var changed = StatNames.STATS_AFFECTED_BY_STAR_LEVEL_BONUS.Where(stat => now[stat] != next[stat]).ToList();
        foreach (var (i, row) in _stats.Index())
        {
            // Changed stats fill the rows from the top: if two changed, rows 0 and 1 show them and
            // the rest are hidden, whatever they showed before.
            row.SceneObject.SetActive(i < changed.Count);
            if (i >= changed.Count) continue;
            var (sign, color, name) = StatChange.LookOf(changed[i], Unit!.GetStats().DamageType);
            row.Show(sign, color, name, now[changed[i]], next[changed[i]]);
        }
    }
}

/// <summary>An ability with the percentage by which it has become stronger.</summary>
public sealed class AbilityGain : PoolableWidget
{
    private const float Size = 96;
    private WidgetList<AbilityWidget> _ability = null!;
    private TextLabel _text = null!;

    /// <param name="level">The level of the ability; null hides it.</param>
    public void Show(IUnitModel unit, KalnMeta.UnitAbility ability, UnitRarity rarity, int percent, Action<SceneObject, KalnMeta.UnitAbility> onTapped, Level? level = null)
    {
        // A pooled row can still hold the ability of its last use, which has to go before another
        // is added.
        WidgetPool.ReturnAllTrackedInstances(this);
        var widget = _ability.Add();
        // The ability is added after Build made the text, so it is moved to the front to stand
        // left of it.
        widget.Transform.SiblingIndex = 0;
        widget.ShowUnlocked(ability.Id, ability.IsActive, level, rarity, anchor => onTapped(anchor, ability), unit.IsReleasable());
        // The percentage is a difference in points between two neighbouring levels: multipliers of
        // 130 and 150 give 20, not 15. Below level 1 there is no earlier level, and Percent gives
        // 0.
        _text.Say(KalnLocalization.MachinesOfWar.AbilityStatIncrease, percent, ability.IsPrimary);
    }

    /// <summary>The percentage by which the step to a progression level improves all abilities.</summary>
    public static int Percent(IUnitProgression units, IUnitModel unit, int progressionLevel) => progressionLevel < 1 ? 0
        : units.GetAbilityVariablesMultiplierPercentageForProgressionIndex(progressionLevel, unit.Id) - units.GetAbilityVariablesMultiplierPercentageForProgressionIndex(progressionLevel - 1, unit.Id);

    protected override void Build()
    {
        var row = this.AsRow(18, "pill.low");
        row.Padding = new(12, 20, 8, 8);
        _ability = new(this, row, Size, Size);
        _text = Text("", "body", row).In("green+20").Grow();
    }
}
