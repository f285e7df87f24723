using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A zone on the map of a front: whose it is, what it is, and which of its line-ups still stand.</summary>
public sealed class GuildWarsWarZoneWidget : MapButton
{
    /// <summary>Nobody has the place, somebody stands there, somebody attacks them, or they have fallen.</summary>
    public enum LineUpState { Free, Standing, Attacked, Fallen }

    /// <param name="VisualId">None for a zone that nobody has seen.</param>
    /// <param name="IsFree">The player can have a place there.</param>
    /// <param name="LineUps">A row for each half.</param>
    /// <param name="GivesBuff">It helps the defenders of others.</param>
    /// <param name="Buffs">How many help its own.</param>
    /// <param name="Points">What it is worth to those who make it fall.</param>
    public readonly record struct ViewData(
        string? ZoneId, string? VisualId, FrontLineAffiliation Affiliation, bool IsRevealed, bool IsDefeated, bool IsMine, bool IsFree, bool IsTarget, bool IsUnderAttack, IReadOnlyList<IReadOnlyList<LineUpState>> LineUps,
        bool IsChosen, bool GivesBuff, int Buffs, int Points);

    private Image _sign = null!, _flag = null!, _target = null!, _attack = null!;
    private TextLabel _name = null!;
    private Image _lineUps = null!;
    private readonly List<Image> _marks = [];
    private Image _gives = null!;
    private TextLabel _buffs = null!, _points = null!;

    public ViewData Data { get; private set; }

    public static GuildWarsWarZoneWidget Create(EngineObject parent, Action<GuildWarsWarZoneWidget> onTap)
    {
        var it = Create("Zone", parent, onTap);
        it._sign = Sign("shield", "text", it.Button, Align.MiddleCenter, 0, 3, Size * 0.5f);
        it._lineUps = Panel("bar", it.Button, Align.LowerCenter, 0, -18, Size * 1.02f, 27).NameAtRest("UI/GuildWars_LineUps", "UI/GuildWars_LineUps_Text");
        it._name = Text("", "body.center", it, Align.LowerCenter, 0, -58, Size * 2.8f, 44, Align.MiddleCenter).Rim();
        it._flag = Sign("flag", "gold", it, Align.UpperLeft, -14, 16, Size * 0.42f);
        it._target = Sign("target", "gold", it, Align.UpperRight, 14, 16, Size * 0.42f);
        it._gives = Sign("up", "green+15", it.Button, Align.LowerLeft, -16, 6, Size * 0.36f).NameAtRest(KalnLocalization.GuildWars.Buff_Tooltip_Title_Source, "UI/GuildWars_Buff_Sign_Source");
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
        Button.Get<Image>()!.Style(data.IsChosen ? "plate.next" : !data.IsRevealed || data.IsDefeated ? "plate.dark" : isEnemy ? "plate.enemy" : "plate.rare");
        _sign.Sprite = Theme.Icon(!data.IsRevealed ? "help" : data.IsDefeated ? "fire" : SignOf(data.VisualId));
        _sign.Color = Theme.Color(data.IsChosen ? "goldText" : !data.IsRevealed || data.IsDefeated ? "muted" : "text");
        ShowLight(data.IsChosen);
        _lineUps.SceneObject.SetActive(data is { IsRevealed: true, IsDefeated: false });
        ShowLineUps(data.LineUps, isEnemy ? "bar.fill.enemy" : "bar.fill");
        _gives.SceneObject.SetActive(data is { GivesBuff: true, IsDefeated: false });
        _buffs.Text = data is { Buffs: > 0, IsDefeated: false } ? $"+{data.Buffs}" : "";
        if (!data.IsRevealed || data.VisualId is not { } id) _name.Say(KalnLocalization.GuildWars.WarZoneHidden).In("muted");
        else if (data.IsDefeated) _name.Say(KalnLocalization.GuildWars.WarZoneDestroyed).In("muted");
        else _name.Say(KalnLocalization.GuildWars.WarZoneName, id).In("text");
        _points.SceneObject.SetActive(data is { IsRevealed: true, Points: > 0 });
        _points.In(data.IsDefeated ? "muted" : "gold").Say(KalnLocalization.GuildWars.WarZoneWidget_Points, data.Points);
        _flag.SceneObject.SetActive(data.IsMine || data.IsFree);
        (_flag.Sprite, _flag.Color) = (Theme.Icon(data.IsMine ? "flag" : "plus"), Theme.Color(data.IsMine ? "gold" : "green+15"));
        _target.SceneObject.SetActive(data.IsTarget);
        _attack.SceneObject.SetActive(data.IsUnderAttack);
        _attack.Breathe(data.IsUnderAttack ? 0.12f : 0);
    }

    private void ShowLineUps(IReadOnlyList<IReadOnlyList<LineUpState>> halves, string standing)
    {
        const float Edge = 3, Gap = 1.5f;
        var count = 0;
        for (var half = 0; half < halves.Count; half++)
            for (var i = 0; i < halves[half].Count; i++, count++)
            {
                if (count == _marks.Count) _marks.Add(Shape.New<Image>("LineUp", standing, _lineUps));
                var (mark, state) = (_marks[count], halves[half][i]);
                // Nobody is there where a mark is missing: before the war nobody has come yet, and later they have fallen.
                mark.SceneObject.SetActive(state is LineUpState.Standing or LineUpState.Attacked);
                mark.Style(state == LineUpState.Attacked ? "bar.fill.gold" : standing);
                (mark.RaycastTarget, mark.RectTransform.AnchorMin, mark.RectTransform.AnchorMax) =
                    (false, new(i / (float)halves[half].Count, 1 - (half + 1f) / halves.Count), new((i + 1f) / halves[half].Count, 1 - half / (float)halves.Count));
                (mark.RectTransform.OffsetMin, mark.RectTransform.OffsetMax) = (new(Gap + (i == 0 ? Edge : 0), Edge), new(-Gap, -Edge));
            }
        for (; count < _marks.Count; count++) _marks[count].SceneObject.SetActive(false);
    }

    internal static string SignOf(string? visualId) => visualId switch
    {
        "gate" => "lock", "watchtower" => "tower", "depot" => "truck", "armoury" => "armor", "hospital" => "cross", "beacon" => "fire", "headquarters" => "crown", _ => "shield",
    };
}
