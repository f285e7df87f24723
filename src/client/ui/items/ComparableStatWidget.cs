using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A statistic of an item, and its difference to another item.</summary>
public class ComparableStatWidget : PoolableWidget
{
    private const float SmallestName = 14;

    private Image _statIcon = null!;
    private Localize _statName = null!;
    private TextLabel _statValue = null!, _statImprovement = null!;
    private ItemStat _statType;
    private DamageType _armorType;
    private int _currentValue;

    /// <param name="isAbsolute">Whether the value is absolute. Otherwise it is added to that of the hero.</param>
    public void ShowStat(ItemStat statType, int value, bool isAbsolute = false)
    {
        (_statType, _currentValue, _armorType) = (statType, value, default);
        Clear();
        (_statIcon.Sprite, _statIcon.Color) = KalnVisuals.ItemStatSign(statType);
        _statName.Show(KalnLocalization.Stats.StatsNameTerm(statType));
        _statValue.Text = value == 0 ? "+" : $"{(isAbsolute ? "" : "+")}{(IsChanceStat(statType) ? Numbers.Percent(value) : Numbers.Write(value))}";
    }

    /// <summary>Shows a statistic with the icons for the types of damage and armour that a certain hero has.</summary>
    public void ShowStat(ItemStat statType, int value, DamageType damageType, DamageType armorType, bool isAbsolute = false)
    {
        ShowStat(statType, value, isAbsolute);
        _armorType = armorType;
        if (statType.GetStringValue() == "dmg") _statIcon.Sprite = KalnVisuals.DamageTypeSprite(damageType);
        else if (statType.GetStringValue() == "armor") _statIcon.Sprite = KalnVisuals.ArmorTypeSprite(armorType);
    }

    public void Compare(int otherValue) => ShowDifference(_currentValue - otherValue);

    public void ShowDifference(int difference)
    {
        _statImprovement.SceneObject.SetActive(difference != 0);
        _statImprovement.Text = difference > 0 ? KalnLocalization.Ui.ComparableStatWidget_Positive(difference) : KalnLocalization.Ui.ComparableStatWidget_Negative(-difference);
        _statImprovement.In(difference > 0 ? "green+20" : "enemy+35");
    }

    /// <summary>Shows a statistic that only the other item has.</summary>
    public void ShowLoss(ItemStat statType, int value)
    {
        ShowStat(statType, 0);
        _statValue.Text = "";
        ShowDifference(-value);
        if (IsChanceStat(statType)) _statImprovement.Text += "%";
    }

    /// <summary>Shows the hero's chance without the item and with it. Both chances are rolled separately, so that together they make less than their sum.</summary>
    public void ShowChance(int before, int after) => _statValue.Text = $"{Numbers.Percent(before)} → {Numbers.Percent(after)}";

    /// <summary>Shows a value before and after a change, in the same form as on the hero's page.</summary>
    public void ShowChange(int before, int after)
    {
        var plus = _statType.GetStringValue() is "critDmg" or "blockDmg" ? "+" : "";
        _statValue.Text = $"{plus}{Numbers.Write(before)} → {plus}{Numbers.Write(after)}";
    }

    public void Clear() => _statImprovement.SceneObject.SetActive(false);

    public static bool IsChanceStat(ItemStat statType) => statType.GetStringValue() is "critChance" or "critChanceBonus" or "blockChance" or "blockChanceBonus";

    /// <summary>Whether the statistic is a chance that is rolled separately from the hero's own, and therefore adds less than its value.</summary>
    public static bool IsSeparateChance(ItemStat statType) => statType.GetStringValue() is "critChance" or "blockChance";

    public void OnClick() => TooltipManager?.ShowTitleDescription(SceneObject, ArrowPosition.Down, (title, description) =>
    {
        // These statistics of items have texts of their own. All others use those of the hero's page.
        if (IsChanceStat(_statType) || _statType.GetStringValue() is "critDmg" or "critDmgBonus" or "blockDmg" or "blockDmgBonus")
        {
            title.Show(KalnLocalization.Stats.StatsNameTerm(_statType));
            description.Show($"UnitDetails/Stat_{_statType.GetStringValue()}_description");
        }
        else KalnLocalization.Tooltips.HeroDetails_Stat_Tooltip(_statType, _armorType)(title, description);
    });

    protected override void Build()
    {
        var row = this.AsRow(12);
        _statIcon = Sign("heart", "green", row, 38);
        var name = Text("", "body", row).Grow();
        (name.Wrap, name.MinSize, name.MaxSize) = (false, SmallestName, name.FontSize);
        _statName = name.SceneObject.Add<Localize>();
        _statValue = Text("", "number", row);
        _statImprovement = Text("", "number", row);
        this.Tell(OnClick);
    }
}
