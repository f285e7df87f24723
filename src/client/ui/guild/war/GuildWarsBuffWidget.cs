using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>An ability that helps the defenders of a zone, or that the zone gives to others. A tap tells where it comes from.</summary>
public sealed class GuildWarsBuffWidget : PoolableWidget
{
    private Image _sign = null!, _reach = null!;
    private TextLabel _what = null!, _name = null!, _amount = null!;
    private Action? _onClick;

    /// <param name="isSource">Whether the zone gives the ability to others.</param>
    /// <param name="side">The side that the ability helps.</param>
    public void Show(WarZoneBuffData buff, bool isSource, FrontLineAffiliation side, ITooltipManager? tooltips)
    {
        var ability = $"{buff.triggeredAbilityType}";
        (_sign.Sprite, _sign.Color) = (Theme.Icon(IconArt.SignOf(ability)), Theme.Color(side == FrontLineAffiliation.Enemy ? "enemy+30" : "green+15"));
        _reach.SceneObject.SetActive(isSource && buff.buffScope != WarZoneBuffScope.None);
        _reach.Sprite = Theme.Icon(buff.buffScope switch { WarZoneBuffScope.Global => "flag", WarZoneBuffScope.Regional => "people", _ => "person" });
        _onClick = () => GuildWarsCommandHelper.ShowBuff(tooltips, SceneObject, buff, isSource);
        KalnLocalization.Abilities.Name(_name.Get<Localize>()!, ability, isReleased: true, isActive: false);
        _what.Say(isSource ? "UI/GuildWars_Buff_Gives" : "UI/GuildWars_Buff_Has");
        _amount.Text = isSource ? "" : $"×{buff.buffAmount}";
    }

    protected override void Build()
    {
        var row = this.AsRow(12, "pill");
        row.Padding = new(16, 20, 8, 8);
        _sign = Sign("shield", "green+15", this, 34);
        _reach = Sign("person", "gold", this, 30);
        _what = Text("", "caption", this).In("gold");
        _name = Text("", "body", this).Grow();
        // Long names are written smaller, as other widgets stand beside them.
        (_name.MinSize, _name.MaxSize) = (20, _name.FontSize);
        if (_name.Get<Localize>() == null) _name.SceneObject.Add<Localize>();
        _amount = Text("", "number", this).In("gold");
        this.Tell(() => _onClick?.Invoke());
    }
}
