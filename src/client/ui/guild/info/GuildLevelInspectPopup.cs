/*
 * Lists the levels of a guild with their improvements and scrolls to the current one. The popup's
 * Show fills one pooled widget per level, and each of these fills its own nested list of
 * improvement widgets. Widgets are reused at both depths, so each depth returns its old children
 * before it adds new ones. The improvement widget depends only on the data it is given, not on
 * this popup.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<GuildLevelInspectPopup> GuildLevelInspectPopup_ => field ??= Create<GuildLevelInspectPopup>();
}

/// <summary>What each level of a guild brings.</summary>
public sealed class GuildLevelInspectPopup : PanelPopup
{
    private const float MostHeight = 1240, WideHeight = 760;

    public sealed record GuildLevelInfo(List<GuildLevelInfoWidget.LevelConfig> LevelConfigs);

    private WidgetList<GuildLevelInfoWidget> _levels = null!;
    private ScrollRect _scrollRect = null!;

    protected override string Title => "UI/GuildLevelInspectPopup_Title";
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    /// <summary>
    /// The levels appear in the order of the list; nothing is sorted here.
    /// </summary>
    public void Show(GuildLevelInfo guildLevelInfo)
    {
        ReturnAllTrackedInstancesToPool();
        // If several levels were marked as current, the last would win. If none is, the list is
        // not scrolled.
        GuildLevelInfoWidget? current = null;
        foreach (var level in guildLevelInfo.LevelConfigs)
        {
            var widget = _levels.Add();
            widget.Show(level);
            if (level.IsCurrent) current = widget;
        }
        AnimateShow();
        Fit();
        // Comes after Fit, since the position needed to bring a row into view depends on the
        // height of the visible area.
        if (current != null) _scrollRect.ScrollVerticallyToElementImmediately(current.RectTransform);
    }

    protected override void Fit() => _scrollRect.FitHeight(PageLayout.IsWide ? WideHeight : MostHeight);

    protected override void Build()
    {
        var list = Scroll(Body);
        _scrollRect = list.GetInParents<ScrollRect>(true)!;
        _levels = new(this, list);
    }
}

public sealed class GuildLevelInfoWidget : PoolableWidget
{
    private const float NumberWidth = 150;

    /// <summary>
    /// The flags are independent here: IsCurrent decides the colors first, while the checkmark
    /// follows IsReached alone.
    /// </summary>
    public sealed record LevelConfig(Level Level, bool IsReached, bool IsCurrent, List<GuildImprovementInfoWidget.Improvement> Improvements);

    private Localize _levelText = null!;
    private SceneObject _checkmark = null!;
    private WidgetList<GuildImprovementInfoWidget> _improvements = null!;

    public void Show(LevelConfig levelConfig)
    {
        // The improvement widgets are tracked for this row and not for the popup. A row that is
        // shown again would otherwise keep the lines of its former level.
        WidgetPool.ReturnAllTrackedInstances(this);
        KalnLocalization.Guilds.GuildLevelInspectPopup.LevelTitle(_levelText, levelConfig.Level.GetValue());
        // The current level is tested first, because it may be reached as well. With level 5
        // current and 1 to 5 reached, 1 to 4 get the plain text color, 5 gets gold and 6 is muted.
        _levelText.Label.In(levelConfig.IsCurrent ? "gold" : levelConfig.IsReached ? "text" : "muted");
        _checkmark.SetActive(levelConfig.IsReached);
        this.Style(levelConfig.IsCurrent ? "line.gold" : levelConfig.IsReached ? "line" : "line.off");
        foreach (var improvement in levelConfig.Improvements) _improvements.Add().Show(improvement);
    }

    protected override void Build()
    {
        this.AsRow(18, "line");
        _levelText = Text("", "heading", this).SceneObject.Add<Localize>();
        // A common least width lets the improvements of different levels begin at the same place,
        // as long as the titles fit into it.
        _levelText.SceneObject.Add<LayoutElement>().MinWidth = NumberWidth;
        _improvements = new(this, Stack(this, 6).Grow());
        _checkmark = Tick(this, Align.MiddleRight, 0, 0, 44).Flow().SceneObject;
    }
}

/// <summary>Something that a guild has more of from a level on.</summary>
public sealed class GuildImprovementInfoWidget : PoolableWidget
{
    /// <param name="ChangeToLastLevel">None at the first level that has it.</param>
    public sealed record ImprovementValue(int Value, int? ChangeToLastLevel);

    /// <param name="Value2">The upper end of a range.</param>
    public sealed record Improvement(GuildImprovementType ImprovementType, ImprovementValue Value1, ImprovementValue? Value2);

    private Localize _text = null!, _valueText = null!;
    private Image _image = null!;

    public void Show(Improvement improvement)
    {
        var (type, first, second) = improvement;
        KalnLocalization.Guilds.GuildLevelInspectPopup.ImprovementInfo(_text, type);
        // A missing second value and a second value without a change both arrive as null in the
        // last argument. Values (10, 2) and (20, null) pass 10, 20, 2, null.
        KalnLocalization.Guilds.GuildLevelInspectPopup.ImprovementValue(_valueText, first.Value, second?.Value, first.ChangeToLastLevel, second?.ChangeToLastLevel);
        // This pair is only the fallback for types without a sprite of their own. Such a sprite is
        // drawn in white, which leaves its colors unchanged, while a theme icon takes the named
        // color. Both properties are set each time, because the image is reused.
        var (sign, color) = type switch
        {
            GuildImprovementType.bombDamage => ("atom", "goldLow+20"), GuildImprovementType.maxMembers => ("people", "own+35"), _ => ("store", "green"),
        };
        (_image.Sprite, _image.Color) = KalnVisuals.GuildImprovementSprite(type) is { } own ? (own, Color.White) : (Theme.Icon(sign), Theme.Color(color));
    }

    protected override void Build()
    {
        this.AsRow(14);
        // The icon and color given here only last until Show replaces them.
        _image = Sign("people", "own+35", this, 44);
        _text = Text("", "body", this).Grow().SceneObject.Add<Localize>();
        _valueText = Text("", "number", this).In("green+20").SceneObject.Add<Localize>();
    }
}
