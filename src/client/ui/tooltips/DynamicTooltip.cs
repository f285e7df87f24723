using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A card of rows with an arrow to what it explains.</summary>
public sealed class DynamicTooltip : Behaviour
{
    private const float Width = 760, Edge = 26, Gap = 10, ArrowSize = 44, PortraitSize = 104, Margin = 16;

    private static readonly Dictionary<ArrowPosition, ArrowPosition[]> _favorablePositions = new()
    {
        [ArrowPosition.Up] = [ArrowPosition.Up, ArrowPosition.Down, ArrowPosition.Left, ArrowPosition.Right],
        [ArrowPosition.Down] = [ArrowPosition.Down, ArrowPosition.Up, ArrowPosition.Left, ArrowPosition.Right],
        [ArrowPosition.Left] = [ArrowPosition.Left, ArrowPosition.Right, ArrowPosition.Down, ArrowPosition.Up],
        [ArrowPosition.Right] = [ArrowPosition.Right, ArrowPosition.Left, ArrowPosition.Down, ArrowPosition.Up],
    };

    private Image _arrow = null!, _card = null!;
    private float _height;

    /// <summary>All texts, a line each.</summary>
    public string Lines => string.Join("\n", _card.GetInChildren<TextLabel>().Select(label => label.Text));

    internal void Show(DynamicTooltipDefinition definition)
    {
        _arrow = Sign("down", "line+20", this, Align.LowerLeft, 0, 0, ArrowSize * 2);
        _card = Panel("panel", this, Align.LowerLeft, 0, 0, Width, 100);
        _card.RaycastTarget = true;
        _height = Edge;
        foreach (var row in definition.Components) Add(row);
        _height += Edge - Gap;
        _card.RectTransform.SizeDelta = new(Width, _height);
    }

    /// <summary>On the side that is asked for where there is room, else on the side where most of it can be seen.</summary>
    internal void PlaceBeside(RectTransform source, ArrowPosition wanted)
    {
        var canvas = (RectTransform)Transform.Parent!;
        var corners = new Vector3[4];
        source.WorldCorners(corners);
        var (low, high) = (Local(corners[0]), Local(corners[2]));
        var room = canvas.Rect.Size;
        var side = _favorablePositions[wanted].MinBy(Overflow);
        var middle = (low + high) / 2;
        var at = side switch
        {
            ArrowPosition.Up => new Vector2(middle.X - Width / 2, low.Y - ArrowSize - _height),
            ArrowPosition.Down => new(middle.X - Width / 2, high.Y + ArrowSize),
            ArrowPosition.Left => new(high.X + ArrowSize, middle.Y - _height / 2),
            _ => new(low.X - ArrowSize - Width, middle.Y - _height / 2),
        };
        var isUpright = side is ArrowPosition.Up or ArrowPosition.Down;
        if (isUpright) at.X = Math.Clamp(at.X, Margin, MathF.Max(Margin, room.X - Width - Margin));
        else at.Y = Math.Clamp(at.Y, Margin, MathF.Max(Margin, room.Y - _height - Margin));
        RectTransform.Place(Align.LowerLeft, 0, 0);
        _card.RectTransform.AnchoredPosition = at;
        _arrow.Sprite = Theme.Icon(side switch { ArrowPosition.Up => "up", ArrowPosition.Down => "down", ArrowPosition.Left => "left", _ => "right" });
        _arrow.RectTransform.AnchoredPosition = side switch
        {
            ArrowPosition.Up => new Vector2(middle.X, low.Y - ArrowSize),
            ArrowPosition.Down => new(middle.X, high.Y + ArrowSize),
            ArrowPosition.Left => new(high.X + ArrowSize, middle.Y),
            _ => new(low.X - ArrowSize, middle.Y),
        } - new Vector2(ArrowSize);

        Vector2 Local(Vector3 world)
        {
            var at = canvas.ToLocal(world);
            return new Vector2(at.X, at.Y) - canvas.Rect.Min;
        }

        float Overflow(ArrowPosition side) => MathF.Max(0, side switch
        {
            ArrowPosition.Up => _height + ArrowSize - low.Y,
            ArrowPosition.Down => high.Y + ArrowSize + _height - room.Y,
            ArrowPosition.Left => high.X + ArrowSize + Width - room.X,
            _ => Width + ArrowSize - low.X,
        });
    }

    private void Add(IDynamicTooltipComponent row)
    {
        switch (row)
        {
            case DynamicTooltipTitle title: Line(title.Localize, "heading").Color = Theme.Color("gold"); break;
            case DynamicTooltipSubtitle subtitle: Line(subtitle.Localize, "number"); break;
            case DynamicTooltipDescription description: Line(description.Localize, "body", description.FontSizeOverride); break;
            case DynamicTooltipInfo info: AddInfo(info); break;
            case DynamicTooltipInfoWithTwoTags tags:
                Line(tags.Localize1, "caption");
                if (tags.Show2) Line(tags.Localize2, "caption");
                break;
            case DynamicTooltipInfoList list: list.LocalizeList.ForEach(fill => Line(fill, "caption")); break;
            case DynamicTooltipSeparator separator:
                if (separator.style == DynamicTooltipSeparator.Style.Classic) Panel("divider", _card, Align.UpperLeft, Edge, -_height, Width - 2 * Edge, 2);
                _height += 2 + Gap;
                break;
            case DynamicTooltipLeftMiddleRight texts: AddTexts(texts); break;
            case DynamicTooltipStat stat:
                AddTexts(new(name => name.Term = KalnLocalization.Stats.StatsNameTerm(stat.Stat.StatType), null!, value => value.SetRawText((stat.Stat.Value < 0 ? "" : "+") + stat.Stat.Value), false));
                break;
            case DynamicTooltipUnitGrid grid: AddUnits(grid.UnitList); break;
            case DynamicTooltipAllowedFactions factions: Line(label => label.SetRawText(string.Join(", ", factions.Factions.Select(FactionName))), "caption"); break;
            case DynamicTooltipPossibleRewards rewards: rewards.PossibleRewards.ForEach(reward => Line(label => label.SetRawText($"{reward.Reward?.Amount} {HudTexts.Get("Resources/" + reward.Reward?.Id)}"), "caption")); break;
            case DynamicTooltipMedal medal:
                for (var i = 0; i <= (int)medal.Medal; i++) Sign("star", "gold", _card, Align.UpperLeft, Edge + i * 46, -_height, 42);
                _height += 42 + Gap;
                break;
        }
    }

    private static string FactionName(string faction) => HudTexts.Get("UnitDetails/Faction_" + faction);

    private void AddInfo(DynamicTooltipInfo info)
    {
        var back = info.ShowBackground ? Panel("well", _card, Align.UpperLeft, Edge, -_height, Width - 2 * Edge, 10) : null;
        var start = _height;
        if (back != null) _height += Gap;
        var label = Line(info.Localize, "body", null, info.AnchorWidthAdjustment, back == null ? 0 : 14);
        label.Color = info.TextColor ?? Theme.Color("muted");
        if (back != null) back.RectTransform.SizeDelta = new(Width - 2 * Edge, _height - start);
        if (back != null) _height += Gap;
    }

    private void AddTexts(DynamicTooltipLeftMiddleRight texts)
    {
        const float Height = 44;
        if (texts.ShowBackground) Panel("well", _card, Align.UpperLeft, Edge, -_height, Width - 2 * Edge, Height);
        foreach (var (fill, align) in ((Action<Localize>?, Align)[])[(texts.Left, Align.MiddleLeft), (texts.Middle, Align.MiddleCenter), (texts.Right, Align.MiddleRight)])
        {
            if (fill == null) continue;
            var label = At(Shape.New<Localize>("Text", "body", _card), Align.UpperLeft, Edge + 12, -_height, Width - 2 * Edge - 24, Height);
            label.Label.Alignment = align;
            fill(label);
        }
        _height += Height + Gap;
    }

    private void AddUnits(List<DynamicTooltipUnitGrid.UnitData> units)
    {
        var inRow = (int)((Width - 2 * Edge + Gap) / (PortraitSize + Gap));
        for (var i = 0; i < units.Count; i++)
        {
            var unit = units[i];
            var face = At(Shape.New<Image>("Portrait", "icon", _card), Align.UpperLeft, Edge + i % inRow * (PortraitSize + Gap), -_height - i / inRow * (PortraitSize + Gap), PortraitSize, PortraitSize);
            face.Sprite = KalnVisuals.UnitRoundPortraitSprite(unit.UnitId);
            face.Color = unit.IsAlive && !unit.IsGreyedOut ? Color.White : Theme.Color("muted-40");
            Shape.New<Image>("Frame", unit.IsMustDeploy ? "frame.highlight" : "frame", face).Stretch();
            if (!unit.IsAlive) Sign("close", "enemy", face, Align.MiddleCenter, 0, 0, PortraitSize * 0.7f);
            if (unit.Health is var (current, maximum)) Bar(face, Align.LowerCenter, 0, 4, PortraitSize - 8, 14, Math.Clamp(current / (float)Math.Max(1, maximum), 0, 1), "bar.fill.green");
        }
        _height += (units.Count + inRow - 1) / inRow * (PortraitSize + Gap);
    }

    private TextLabel Line(Action<Localize> fill, string style, int? size = null, Vector2? share = null, float inset = 0)
    {
        var (room, part) = (Width - 2 * Edge - 2 * inset, share ?? new(0, 1));
        var text = At(Shape.New<Localize>("Text", style, _card), Align.UpperLeft, Edge + inset + part.X * room, -_height, (part.Y - part.X) * room, 40);
        var label = text.Label;
        (label.Wrap, label.Alignment, label.Text) = (true, Align.UpperLeft, "");
        if (size is { } fixedSize) (label.FontSize, label.MaxSize) = (fixedSize, 0);
        fill?.Invoke(text);
        var height = label.PreferredFor(label.Text, label.RectTransform.SizeDelta.X).Y + 4;
        label.RectTransform.SizeDelta = label.RectTransform.SizeDelta with { Y = height };
        _height += height + Gap;
        return label;
    }
}
