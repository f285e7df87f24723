using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

// What a hero can take and deal
public sealed partial class KalnHeroDetailsScreen
{
    private const int Weapons = 2;

    private readonly TextLabel[] _weapons = new TextLabel[Weapons];
    private TextLabel _power = null!, _powerDifference = null!, _critical = null!, _block = null!, _range = null!;
    private WidgetList<UnitTraitsWidget> _traits = null!;
    private KalnHeroDetailsScreenStat _health = null!, _damage = null!, _armor = null!, _movement = null!;

    public void RefreshStats()
    {
        var stats = _currentUnit.GetStats();
        _health.Show(stats.Health);
        _damage.Show(stats.Damage);
        _armor.Show(stats.FixedArmor);
        _movement.Show(stats.Movement);
        ShowFact(_critical, stats is { CritChance: not 0, CritDamage: not 0 }, () => $"{KalnLocalization.Ui.CriticalChance(stats.CritChance)}  {KalnLocalization.Ui.CriticalDamage(stats.CritDamage)}");
        ShowFact(_block, stats is { BlockChance: not 0, BlockDamage: not 0 }, () => $"{KalnLocalization.Ui.BlockChance(stats.BlockChance)}  {KalnLocalization.Ui.BlockDamage(stats.BlockDamage)}");
        var traits = _currentUnit.GetProperties().Traits ?? [];
        for (var i = 0; i < Weapons; i++)
        {
            var weapon = stats.Weapons?.ElementAtOrDefault(i);
            ShowFact(_weapons[i], weapon != null, () => $"{weapon!.Hits} x  {StaticBattleRules.Damage.GetPiercingRatio(weapon!.DamageProfile!, traits)}%");
        }
        _range.Text = $"{stats.Range}";

        static void ShowFact(TextLabel fact, bool isThere, Func<string> write)
        {
            fact.Transform.Parent!.SceneObject.SetActive(isThere);
            if (isThere) fact.Text = write();
        }
    }

    public void RefreshPower() => _power.Text = Numbers.Write(_currentUnit.GetPower());

    public void ResetStatAnimations()
    {
        foreach (var stat in (ReadOnlySpan<KalnHeroDetailsScreenStat>)[_health, _damage, _armor, _movement]) stat.ResetAnimations();
    }

    /// <summary>Lights up what has grown.</summary>
    public void AnimateStats(UnitStats changedStats)
    {
        ResetStatAnimations();
        if (changedStats.Health > 0) _health.Highlight();
        if (changedStats.Damage > 0) _damage.Highlight();
        if (changedStats.FixedArmor > 0) _armor.Highlight();
        if (changedStats.CritChance > 0 || changedStats.CritDamage > 0) _critical.Pop();
        if (changedStats.BlockChance > 0 || changedStats.BlockDamage > 0) _block.Pop();
        _power.Pop(0, 1.25f);
    }

    private void BuildStats()
    {
        var area = Stack(_growth, 18);
        var numbers = Grid(area, 232, 12);
        _health = Stat("heart", "green", "UI/Unit_Health", "UI/Unit_Stat_Description_Health");
        _damage = Stat("hammer", "gold", "UI/Unit_Damage", "UI/Unit_Stat_Description_Damage");
        _armor = Stat("shield", "own+35", "UI/Unit_FixedArmor", "UI/Unit_Stat_Description_FixedArmor");
        _movement = Stat("run", "cyan", "UI/Unit_Movement", "UI/Unit_Stat_Description_Movement");
        var facts = Row(area, 8, "pill.low");
        (facts.ExpandWidth, facts.Padding) = (true, new(20, 20, 6, 6));
        _critical = Fact("star", "gold", HandleOnStatCriticalTapped);
        _block = Fact("shield", "muted", HandleOnStatBlockTapped);
        _weapons[0] = Fact("sword", "text", anchor => HandleOnWeaponTapped(anchor, 0));
        _weapons[1] = Fact("sword", "text", anchor => HandleOnWeaponTapped(anchor, 1));
        _range = Fact("aim", "text", anchor => Explain(anchor, "UI/Unit_Range", "UI/Unit_Stat_Description_Range"));

        _traits = new(this, area);

        KalnHeroDetailsScreenStat Stat(string sign, string color, string name, string description) =>
            KalnHeroDetailsScreenStat.Create(sign, color, name, numbers, anchor => Explain(anchor, name, description));

        TextLabel Fact(string sign, string color, Action<SceneObject> onTap)
        {
            var row = Row(facts, 10);
            Sign(sign, color, row, 32);
            var text = Text("", "body", row);
            row.Tap(() => onTap(row.SceneObject));
            return text;
        }
    }

    private void Explain(SceneObject anchor, string title, string description) => TooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, (titleLabel, descriptionLabel) =>
    {
        titleLabel.Show(title);
        descriptionLabel.Show(description);
    });

    private void HandleOnPowerTapped() => TooltipManager.ShowTitleDescription(_power.SceneObject, ArrowPosition.Up, KalnLocalization.Tooltips.HeroDetails_Power);

    private void HandleOnStatCriticalTapped(SceneObject anchor)
    {
        var stats = _currentUnit.GetStats();
        ExplainChance(
            anchor, "UI/Unit_Critical", text => text.Show("UI/Unit_Stat_Description_Critical", ("CRIT_CHANCE", stats.CritChance), ("CRIT_DAMAGE", stats.CritDamage)),
            item => item.CritChance, KalnLocalization.Tooltips.HeroDetails_CriticalDescription_Multiple);
    }

    private void HandleOnStatBlockTapped(SceneObject anchor)
    {
        var stats = _currentUnit.GetStats();
        ExplainChance(
            anchor, "UI/Unit_Block", text => text.Show("UI/Unit_Stat_Description_Block", ("BLOCK_CHANCE", stats.BlockChance), ("BLOCK_DAMAGE", stats.BlockDamage)),
            item => item.BlockChance, KalnLocalization.Tooltips.HeroDetails_BlockDescription_Multiple);
    }

    /// <summary>Each item rolls its own chance, which the sum does not tell.</summary>
    private void ExplainChance(SceneObject anchor, string title, Action<Localize> describe, Func<UnitDynamicStats, int> chanceOf, Action<Localize, int> describeSeveral)
    {
        var items = _currentUnit.GetItems().Count(item => _player.itemProgression.GetItem(item.ItemId) is { } worn && chanceOf(worn.Stats()) != 0);
        var tooltip = new DynamicTooltipDefinition().AddTitle(title).AddSeparator().AddDescription(describe);
        if (items > 1) tooltip.AddSeparator().AddInfo(text => describeSeveral(text, items));
        TooltipManager.ShowDynamicTooltip(anchor, ArrowPosition.Down, tooltip, true);
    }

    private void HandleOnWeaponTapped(SceneObject anchor, int index)
    {
        if (_currentUnit.GetStats().Weapons?.ElementAtOrDefault(index) is not { } weapon) return;
        Explain(anchor, KalnLocalization.Units.WeaponDamageProfileRawNameTerm(weapon.DamageProfileType), KalnLocalization.Units.WeaponDamageProfileTooltipTerm(weapon.DamageProfileType));
    }
}
