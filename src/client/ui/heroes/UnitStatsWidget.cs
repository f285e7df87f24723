using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>What a unit can take and deal: four numbers that are compared most, and the finer ones below. A tap explains each.</summary>
public sealed class UnitStatsWidget : Behaviour
{
    private const int Weapons = 2;

    private readonly TextLabel[] _weapons = new TextLabel[Weapons];
    private TextLabel _critical = null!, _block = null!, _range = null!;
    private KalnHeroDetailsScreenStat _health = null!, _damage = null!, _armor = null!, _movement = null!;
    private UnitStats _stats;
    private ICollection<UnitTrait> _traits = [];

    /// <summary>How many worn items have a chance of their own; each of them rolls it, which the sum does not tell.</summary>
    public Func<Func<UnitDynamicStats, int>, int>? CountItems { get; set; }

    /// <param name="numberWidth">That each of the large numbers needs.</param>
    public static UnitStatsWidget Create(EngineObject parent, float numberWidth = 232)
    {
        var area = Stack(parent, 18);
        var it = area.SceneObject.Add<UnitStatsWidget>();
        var numbers = Grid(area, numberWidth, 12);
        it._health = Stat("heart", "green", "UI/Unit_Health", "UI/Unit_Stat_Description_Health");
        it._damage = Stat("hammer", "gold", "UI/Unit_Damage", "UI/Unit_Stat_Description_Damage");
        it._armor = Stat("shield", "own+35", "UI/Unit_FixedArmor", "UI/Unit_Stat_Description_FixedArmor");
        it._movement = Stat("run", "cyan", "UI/Unit_Movement", "UI/Unit_Stat_Description_Movement");
        var facts = Row(area, 8, "pill.low");
        (facts.ExpandWidth, facts.Padding) = (true, new(20, 20, 6, 6));
        it._critical = Fact("star", "gold", it.ExplainCritical);
        it._block = Fact("shield", "muted", it.ExplainBlock);
        for (var i = 0; i < Weapons; i++)
            it._weapons[i] = Fact("sword", "text", rows => KalnLocalization.Tooltips.CreateWeaponsDynamicTooltipDefinition(rows, it._stats.Weapons ?? [], it._stats.Damage, it._traits));
        it._range = Fact("aim", "text", rows => rows.AddTitle("UI/Unit_Range").AddSeparator().AddDescription(KalnLocalization.Tooltips.HeroDetails_RangeDescription));
        return it;

        KalnHeroDetailsScreenStat Stat(string sign, string color, string name, string description) => KalnHeroDetailsScreenStat.Create(sign, color, name, description, numbers);

        TextLabel Fact(string sign, string color, Action<DynamicTooltipDefinition> explain)
        {
            var row = Row(facts, 10);
            Sign(sign, color, row, 32);
            var text = Text("", "body", row);
            row.Explain(explain);
            return text;
        }
    }

    public void Show(UnitStats stats, ICollection<UnitTrait> traits)
    {
        (_stats, _traits) = (stats, traits);
        _health.Show(stats.Health);
        _damage.Show(stats.Damage);
        _armor.Show(stats.FixedArmor);
        _movement.Show(stats.Movement);
        ShowFact(_critical, stats is { CritChance: not 0, CritDamage: not 0 }, () => $"{KalnLocalization.Ui.CriticalChance(stats.CritChance)}  {KalnLocalization.Ui.CriticalDamage(stats.CritDamage)}");
        ShowFact(_block, stats is { BlockChance: not 0, BlockDamage: not 0 }, () => $"{KalnLocalization.Ui.BlockChance(stats.BlockChance)}  {KalnLocalization.Ui.BlockDamage(stats.BlockDamage)}");
        for (var i = 0; i < Weapons; i++)
        {
            var weapon = stats.Weapons?.ElementAtOrDefault(i);
            ShowFact(_weapons[i], weapon != null, () => $"{weapon!.Hits} x  {StaticBattleRules.Damage.GetPiercingRatio(weapon.DamageProfile!, traits)}%");
        }
        _range.Text = $"{stats.Range}";

        static void ShowFact(TextLabel fact, bool isThere, Func<string> write)
        {
            fact.Transform.Parent!.SceneObject.SetActive(isThere);
            if (isThere) fact.Text = write();
        }
    }

    /// <summary>Beside each number what is added to it.</summary>
    public void ShowDifferences(int health, int damage, int armor)
    {
        _health.ShowDifference(health);
        _damage.ShowDifference(damage);
        _armor.ShowDifference(armor);
    }

    public void ResetAnimations()
    {
        foreach (var stat in (ReadOnlySpan<KalnHeroDetailsScreenStat>)[_health, _damage, _armor, _movement]) stat.ResetAnimations();
    }

    /// <summary>Lights up what has grown.</summary>
    public void Animate(UnitStats changedStats)
    {
        ResetAnimations();
        if (changedStats.Health > 0) _health.Highlight();
        if (changedStats.Damage > 0) _damage.Highlight();
        if (changedStats.FixedArmor > 0) _armor.Highlight();
        if (changedStats.CritChance > 0 || changedStats.CritDamage > 0) _critical.Pop();
        if (changedStats.BlockChance > 0 || changedStats.BlockDamage > 0) _block.Pop();
    }

    private void ExplainCritical(DynamicTooltipDefinition tooltip) => ExplainChance(
        tooltip, "UI/Unit_Critical", text => KalnLocalization.Tooltips.HeroDetails_CriticalDescription(text, _stats.CritDamage, _stats.CritChance),
        item => item.CritChance, KalnLocalization.Tooltips.HeroDetails_CriticalDescription_Multiple);

    private void ExplainBlock(DynamicTooltipDefinition tooltip) => ExplainChance(
        tooltip, "UI/Unit_Block", text => KalnLocalization.Tooltips.HeroDetails_BlockDescription(text, _stats.BlockDamage, _stats.BlockChance),
        item => item.BlockChance, KalnLocalization.Tooltips.HeroDetails_BlockDescription_Multiple);

    private void ExplainChance(DynamicTooltipDefinition tooltip, string title, Action<Localize> describe, Func<UnitDynamicStats, int> chanceOf, Action<Localize, int> describeSeveral)
    {
        tooltip.AddTitle(title).AddSeparator().AddDescription(describe);
        if (CountItems?.Invoke(chanceOf) is > 1 and var items) tooltip.AddSeparator().AddInfo(text => describeSeveral(text, items));
    }
}
