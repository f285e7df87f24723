using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A zone on the map of a front: whose it is, what it is, and which of its line-ups still stand.</summary>
public sealed class GuildWarsWarZoneWidget : MapButton
{
    /// <param name="VisualId">None for a zone that nobody has seen.</param>
    /// <param name="IsFree">The player can have a place there.</param>
    /// <param name="LineUps">A row for each half.</param>
    /// <param name="Gives">The ability with which it helps the defenders of others.</param>
    /// <param name="Buffs">How many help its own.</param>
    /// <param name="Points">What it is worth to those who make it fall.</param>
    public readonly record struct ViewData(
        string? ZoneId, string? VisualId, FrontLineAffiliation Affiliation, bool IsRevealed, bool IsDefeated, bool IsMine, bool IsFree, bool IsTarget, bool IsUnderAttack,
        IReadOnlyList<IReadOnlyList<GuildWarsSlotStatusesWidget.LineUpState>> LineUps, bool IsChosen, TriggeredAbilityType? Gives, int Buffs, int Points)
    {
        /// <summary>What stands there on the land, see <see cref="BuildingArt"/>.</summary>
        internal string? Building => !IsRevealed ? null : IsDefeated ? BuildingArt.Ruin : VisualId;
    }

    private Image _sign = null!, _flag = null!, _target = null!, _attack = null!;
    private TextLabel _name = null!;
    private Image _lineUps = null!;
    private readonly GuildWarsSlotStatusesWidget[] _halves = new GuildWarsSlotStatusesWidget[2];
    private Image _gives = null!;
    private TextLabel _buffs = null!, _points = null!;

    public ViewData Data { get; private set; }
    public string? ZoneId => Data.ZoneId;

    public static GuildWarsWarZoneWidget Create(EngineObject parent, Action<GuildWarsWarZoneWidget> onTap)
    {
        var it = Create("Zone", parent, onTap);
        it._sign = Sign("help", "muted", it.Button, Align.MiddleCenter, 0, 3, Size * 0.5f);
        it._lineUps = Panel("bar", it.Button, Align.LowerCenter, 0, -18, Size * 1.02f, 27).NameAtRest("UI/GuildWars_LineUps", "UI/GuildWars_LineUps_Text");
        for (var half = 0; half < it._halves.Length; half++)
        {
            it._halves[half] = GuildWarsSlotStatusesWidget.Create(it._lineUps);
            (it._halves[half].RectTransform.AnchorMin, it._halves[half].RectTransform.AnchorMax) = (new(0, 0.5f - half * 0.5f), new(1, 1 - half * 0.5f));
        }
        it._name = Text("", "body.center", it, Align.LowerCenter, 0, -58, Size * 2.8f, 44, Align.MiddleCenter).Rim();
        it._flag = Sign("flag", "gold", it, Align.UpperLeft, -14, 16, Size * 0.42f);
        it._target = Sign("target", "gold", it, Align.UpperRight, 14, 16, Size * 0.42f);
        it._gives = Sign("up", "green+15", it.Button, Align.LowerLeft, -22, 6, Size * 0.44f).NameAtRest(KalnLocalization.GuildWars.Buff_Tooltip_Title_Source, "UI/GuildWars_Buff_Sign_Source");
        it._buffs = Text("", "caption.center", it.Button, Align.LowerRight, 22, 8, Size * 0.5f, 34, Align.MiddleCenter).Rim().In("green+15")
            .NameAtRest(KalnLocalization.GuildWars.Buff_Tooltip_Title_Active, "UI/GuildWars_Buff_Sign_Active");
        it._buffs.FontSize = it._name.FontSize;
        it._points = Text("", "caption.center", it, Align.LowerCenter, 0, -92, Size * 2, 36, Align.MiddleCenter).Rim().NameAtRest("UI/Survival_BES_Score");
        it._attack = Sign("sword", "enemy+30", it, Align.UpperCenter, 0, 34, Size * 0.42f);
        return it;
    }

    public void Show(ViewData data)
    {
        Data = data;
        var isEnemy = data.Affiliation == FrontLineAffiliation.Enemy;
        // Tests and tutorials find it by what it is.
        Button.SceneObject.Name = $"Zone_{data.ZoneId}";
        _sign.SceneObject.SetActive(!data.IsRevealed);
        UpdateAdminSelection(data.IsChosen);
        _lineUps.SceneObject.SetActive(data is { IsRevealed: true, IsDefeated: false });
        for (var half = 0; half < _halves.Length; half++) _halves[half].Show(data.LineUps[half], isEnemy);
        _gives.SceneObject.SetActive(data is { Gives: not null, IsDefeated: false });
        if (data.Gives is { } ability) _gives.Sprite = Theme.Icon(IconArt.SignOf($"{ability}"));
        _buffs.Text = data is { Buffs: > 0, IsDefeated: false } ? $"+{data.Buffs}" : "";
        if (!data.IsRevealed || data.VisualId is not { } id) _name.Say(KalnLocalization.GuildWars.WarZoneHidden).In("muted");
        else if (data.IsDefeated) _name.Say(KalnLocalization.GuildWars.WarZoneDestroyed).In("muted");
        else _name.Say(KalnLocalization.GuildWars.WarZoneName, id).In("text");
        _points.SceneObject.SetActive(data is { IsRevealed: true, Points: > 0 });
        _points.In(data.IsDefeated ? "muted" : "gold").Say(KalnLocalization.GuildWars.WarZoneWidget_Points, data.Points);
        _flag.SceneObject.SetActive(data.IsMine || data.IsFree);
        (_flag.Sprite, _flag.Color) = (Theme.Icon(data.IsMine ? "flag" : "plus"), Theme.Color(data.IsMine ? "gold" : "green+15"));
        UpdateTargetSelection(data.IsTarget ? GuildWarTargetId.arrowId1 : GuildWarTargetId.none);
        _attack.SceneObject.SetActive(data.IsUnderAttack);
        _attack.Breathe(data.IsUnderAttack ? 0.12f : 0);
    }

    /// <summary>As one that the player has chosen, to look at it or to move it.</summary>
    public void UpdateAdminSelection(bool selected)
    {
        // The building takes the place of the plate, which is still what is tapped.
        Button.Get<Image>()!.Style(Data.IsRevealed ? "plate.outline" : selected ? "plate.next" : "plate.dark").Color = selected || !Data.IsRevealed ? Color.White : default;
        _sign.Color = Theme.Color(selected ? "goldText" : "muted");
        // It would hide the building.
        ShowLight(selected && !Data.IsRevealed);
    }

    public void UpdateTargetSelection(GuildWarTargetId targetId) => _target.SceneObject.SetActive(targetId != GuildWarTargetId.none);

    /// <summary>The sign of a zone that has fallen, whatever it was.</summary>
    internal const string Fallen = "fire";

    internal static string PlateOf(FrontLineAffiliation side, bool isDark) => isDark ? "plate.dark" : side == FrontLineAffiliation.Enemy ? "plate.enemy" : "plate.rare";

    internal static string SignOf(string? visualId) => visualId switch
    {
        "gate" => "lock", "watchtower" => "tower", "depot" => "truck", "armoury" => "armor", "hospital" => "cross", "beacon" => "fire", "headquarters" => "crown", _ => "shield",
    };
}
