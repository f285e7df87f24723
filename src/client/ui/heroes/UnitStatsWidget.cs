/*
 * Shows the statistics of a unit: four large numbers, then critical hits, blocking and up to two
 * weapons as smaller facts. Create builds all rows once and Show fills them, hiding chances and
 * weapons that do not apply. Show also keeps the statistics and traits, because the tooltips for
 * armour, chances and weapons read them when they are built. ShowDifferences and Animate work on
 * top of the shown values: the first writes additions beside them, the second marks what has
 * grown.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A unit's statistics: the four most important numbers, and below them its chances and weapons in words. A tap explains each.</summary>
public sealed class UnitStatsWidget : Behaviour
{
    private const int Weapons = 2;
    private const float FactWidth = 470, SmallestFact = 18;

    /// <summary>
    /// Place is the whole row, so switching it off hides the icon and both texts together.
    /// </summary>
    private sealed record Fact(SceneObject Place, Image Sign, TextLabel Value, TextLabel Name);

    /// <summary>
    /// Create fills every slot, so Show can use both without a null check.
    /// </summary>
    private readonly UnitWeaponStatWidget[] _weapons = new UnitWeaponStatWidget[Weapons];
    private Fact _critical = null!, _block = null!;
    private KalnHeroDetailsScreenStat _health = null!, _damage = null!, _armor = null!, _movement = null!;
    /// <summary>
    /// Kept for the tooltips, whose functions are attached once in Create but must describe the
    /// unit shown last.
    /// </summary>
    private UnitStats _stats;
    private ICollection<UnitTrait> _traits = [];

    /// <summary>Counts the unit's items that have a chance of their own. Each of them is rolled separately, which the sum of the chances does not show.</summary>
    public Func<Func<UnitDynamicStats, int>, int>? CountItems { get; set; }

    /// <summary>The place for further facts.</summary>
    public Component Facts { get; private set; } = null!;

    /// <param name="numberWidth">The width of each of the four large numbers.</param>
    public static UnitStatsWidget Create(EngineObject parent, float numberWidth = 232)
    {
        var area = Stack(parent, 18);
        var it = area.SceneObject.Add<UnitStatsWidget>();
        var numbers = Grid(area, numberWidth, 12);
        it._health = Stat("heart", "green", TermOf(KalnLocalization.Tooltips.UnitInfoHUD_HealthTitle), "UI/Unit_Stat_Description_Health");
        it._damage = Stat("sword", "text", TermOf(KalnLocalization.Tooltips.HeroDetails_DamageTitle), TermOf(KalnLocalization.Tooltips.HeroDetails_DamageDescription));
        it._armor = Stat("armor", "gold", TermOf(KalnLocalization.Tooltips.HeroDetails_FixedArmorTitle), TermOf(KalnLocalization.Tooltips.HeroDetails_FixedArmorDescription));
        // Armour needs a function besides its fixed description, as the tooltip adds the armour
        // that wears off from the current statistics.
        it._armor.Explain(it.ExplainArmor);
        it._movement = Stat("run", "cyan", TermOf(KalnLocalization.Tooltips.HeroDetails_MovementTitle), TermOf(KalnLocalization.Tooltips.HeroDetails_MovementDescription));
        var facts = Grid(area, FactWidth, 12);
        it.Facts = facts;
        it._critical = Tell("star", "gold", TermOf(KalnLocalization.Tooltips.HeroDetails_CriticalTitle), it.ExplainCritical);
        it._block = Tell("castle", "text", TermOf(KalnLocalization.Tooltips.HeroDetails_BlockTitle), it.ExplainBlock);
        for (var i = 0; i < Weapons; i++)
        {
            // A for loop has one variable for all its turns, so the function needs its own copy.
            // Without it, both tooltips would see i at 2 after the loop and skip the two weapons
            // shown.
            var weapon = i;
            it._weapons[i] = Shape.New<UnitWeaponStatWidget>("Weapon", "", facts).Explain(rows => KalnLocalization.Tooltips.CreateWeaponsDynamicTooltipDefinition(rows, it._stats.Weapons?.Skip(weapon).Take(1) ?? [], it._stats.Damage, it._traits));
        }
        return it;

        KalnHeroDetailsScreenStat Stat(string sign, string color, string name, string description) => KalnHeroDetailsScreenStat.Create(sign, color, name, description, numbers);

        Fact Tell(string sign, string color, string name, Action<DynamicTooltipDefinition> explain)
        {
            // The row lies in the facts grid and carries the tooltip, so a tap anywhere on it
            // explains the fact.
            var row = Row(facts, 14, "pill.low");
            row.Padding = new(14, 14, 4, 4);
            var picture = Sign(sign, color, row, 44);
            var words = Stack(row, 0).Grow();
            var (value, caption) = (Text("", "body", words), Text(name, "caption", words));
            // Long texts become smaller instead of wrapping, as the hero above needs the room.
            foreach (var text in (TextLabel[])[value, caption]) (text.Wrap, text.MinSize) = (false, SmallestFact);
            row.Explain(explain);
            return new(row.SceneObject, picture, value, caption);
        }
    }

    /// <summary>
    /// Statistics and traits are stored together, since the weapon tooltips combine them. Weapons
    /// after the second are not shown, and a slot without a weapon is hidden.
    /// </summary>
    public void Show(UnitStats stats, ICollection<UnitTrait> traits)
    {
        (_stats, _traits) = (stats, traits);
        _health.Show(stats.Health);
        // The icon is set with the number, as it depends on the unit's damage type.
        _damage.Show(stats.Damage, KalnVisuals.DamageTypeSprite(stats.DamageType));
        _armor.Show(stats.FixedArmor);
        _movement.Show(stats.Movement);
        ShowChance(_critical, stats.CritChance, stats.CritDamage, KalnLocalization.Ui.CriticalChance, KalnLocalization.Ui.CriticalDamage);
        ShowChance(_block, stats.BlockChance, stats.BlockDamage, KalnLocalization.Ui.BlockChance, KalnLocalization.Ui.BlockDamage);
        for (var i = 0; i < Weapons; i++)
            if (stats.Weapons?.ElementAtOrDefault(i) is { } weapon) _weapons[i].Show(weapon, StaticBattleRules.Damage.GetPiercingRatio(weapon.DamageProfile!, traits));
            else _weapons[i].Hide();
    }

    /// <summary>
    /// CountItems doubles as the sign of a hero's page, so it must be set before Show. With a
    /// chance of 25 and damage of 0, the row is hidden if CountItems is set and shown if it is
    /// null. A chance of 0 hides it in both cases.
    /// </summary>
    private void ShowChance(Fact fact, int chance, int damage, Func<int, string> writeChance, Func<int, string> writeDamage)
    {
        // On a hero's page, a chance without an effect is left out.
        fact.Place.SetActive(chance > 0 && (damage != 0 || CountItems == null));
        fact.Value.Say("UI/HeroDetailsScreen_Chance", ("CHANCE", writeChance(chance)), ("DAMAGE", writeDamage(damage)));
    }

    /// <summary>Shows beside each statistic what is added to it.</summary>
    public void ShowDifferences(int health, int damage, int armor, bool ofStar = false)
    {
        // Movement takes no part here. A difference of 0 clears what an earlier call wrote, and a
        // negative one appears with a minus.
        _health.ShowDifference(health, ofStar);
        _damage.ShowDifference(damage, ofStar);
        _armor.ShowDifference(armor, ofStar);
    }

    /// <summary>
    /// Covers the four large numbers; the critical and block facts only pop and have no colour to
    /// restore.
    /// </summary>
    public void ResetAnimations()
    {
        foreach (var stat in (ReadOnlySpan<KalnHeroDetailsScreenStat>)[_health, _damage, _armor, _movement]) stat.ResetAnimations();
    }

    /// <summary>Highlights the statistics that have grown.</summary>
    public void Animate(UnitStats changedStats)
    {
        // The argument holds the increases, not the new totals. Resetting all four first stops the
        // glow of a number that grew last time but not now.
        ResetAnimations();
        if (changedStats.Health > 0) _health.Highlight();
        if (changedStats.Damage > 0) _damage.Highlight();
        if (changedStats.FixedArmor > 0) _armor.Highlight();
        // A rise of either the chance or the damage is enough, as both stand in the same text.
        if (changedStats.CritChance > 0 || changedStats.CritDamage > 0) _critical.Value.Pop();
        if (changedStats.BlockChance > 0 || changedStats.BlockDamage > 0) _block.Value.Pop();
    }

    /// <summary>Explains armour: each hit loses this much damage. Some units have additional armour that wears off.</summary>
    private void ExplainArmor(DynamicTooltipDefinition tooltip)
    {
        tooltip.AddTitle(KalnLocalization.Tooltips.HeroDetails_FixedArmorTitle).AddSeparator().AddDescription(KalnLocalization.Tooltips.HeroDetails_FixedArmorDescription);
        // This amount comes from Armor, whereas the large number shows FixedArmor.
        if (_stats.HasArmor) tooltip.AddDescription(text => text.Show("UI/BattleHUD_Tooltip_WearingArmor", ("AMOUNT", _stats.Armor)));
    }

    private void ExplainCritical(DynamicTooltipDefinition tooltip) => ExplainChance(
        tooltip, _stats.CritDamage, TermOf(KalnLocalization.Tooltips.HeroDetails_CriticalTitle), text => KalnLocalization.Tooltips.HeroDetails_CriticalDescription(text, _stats.CritDamage, _stats.CritChance),
        item => item.CritChance, KalnLocalization.Tooltips.HeroDetails_CriticalDescription_Multiple);

    private void ExplainBlock(DynamicTooltipDefinition tooltip) => ExplainChance(
        tooltip, _stats.BlockDamage, TermOf(KalnLocalization.Tooltips.HeroDetails_BlockTitle), text => KalnLocalization.Tooltips.HeroDetails_BlockDescription(text, _stats.BlockDamage, _stats.BlockChance),
        item => item.BlockChance, KalnLocalization.Tooltips.HeroDetails_BlockDescription_Multiple);

    /// <summary>
    /// Shared by critical hits and blocking, which differ in their texts and in the chance that
    /// chanceOf picks from an item.
    /// </summary>
    private void ExplainChance(DynamicTooltipDefinition tooltip, int damage, string title, Action<Localize> describe, Func<UnitDynamicStats, int> chanceOf, Action<Localize, int> describeSeveral)
    {
        // Without an effect nothing is added, and the tooltip stays as it was passed in.
        if (damage == 0) return;
        tooltip.AddTitle(title).AddSeparator().AddDescription(describe);
        // One item gives no note, while three add a note with the number 3. If CountItems is null,
        // the result is null and fails the pattern, so the note is left out as well.
        if (CountItems?.Invoke(chanceOf) is > 1 and var items) tooltip.AddSeparator().AddInfo(text => describeSeveral(text, items));
    }
}
