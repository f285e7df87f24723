using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// A faction to choose for a match of a faction war, with its heroes. Those that the player does not have are lent. A tap on a hero explains it, a tap elsewhere chooses the faction.
/// </summary>
public sealed class SyncPvpFactionWidget : PoolableWidget
{
    /// <param name="UnownedUnits">The ids of the heroes that are lent.</param>
    /// <param name="ExtraScore">The additional points for a victory; null when there are no points.</param>
    /// <param name="OnClicked">Called to choose the faction.</param>
    public sealed record ViewData(string FactionId, string NameTerm, List<IUnitModel> Units, List<string> UnownedUnits, int? ExtraScore, ExtraSummonsViewData? ExtraSummons, ShowTitleDescriptionCallback ScoreTooltip)
    {
        public Action<ViewData> OnClicked { get; init; } = null!;
    }

    /// <param name="Explain">Explains these units.</param>
    public sealed record ExtraSummonsViewData(int Amount, ShowTitleDescriptionCallback Explain);

    internal const float Height = 292;
    private const float Scale = 0.92f, Lent = 0.6f;

    private ViewData? _lastData;
    private Localize _name = null!;
    private Image _sign = null!, _banner = null!, _edge = null!;
    private TextLabel _score = null!, _summons = null!, _lent = null!;
    private RectTransform _units = null!;

    public string? FactionId => _lastData?.FactionId;

    public void Show(ViewData data, bool isSelected)
    {
        ReturnHeroes();
        _lastData = data;
        SceneObject.Name = data.FactionId;
        _name.Show(data.NameTerm);
        var colors = KalnVisuals.FactionColor(data.FactionId);
        _sign.Sprite = KalnVisuals.FactionSprite(data.FactionId);
        (_banner.Color, _edge.Color) = (colors.Primary with { A = _banner.Color.A }, colors.Secondary with { A = _edge.Color.A });
        Tell(_score, data.ExtraScore, data.ScoreTooltip);
        _score.Say(KalnLocalization.SyncPvp.SyncPvP_SelectFaction_ExtraPoints, data.ExtraScore ?? 0);
        Tell(_summons, data.ExtraSummons?.Amount, data.ExtraSummons?.Explain);
        _lent.Transform.Parent!.SceneObject.SetActive(data.UnownedUnits.Count > 0);
        _lent.Text = Numbers.Write(data.UnownedUnits.Count);
        foreach (var (i, unit) in data.Units.Index())
        {
            var widget = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height), _units);
            var isLent = data.UnownedUnits.Contains(unit.Id);
            widget.Load(unit, Describe, options: new(HideRank: false, ForceShowAsDead: false, ShowAsUnowned: isLent));
            widget.TellAtRest(() => Describe(widget, unit));
            widget.Transform.LocalScale = new(Scale, Scale, 1);
            widget.Place(Align.UpperLeft, i * (HeroWidgetView.Width * Scale + 6), 0);
            widget.GetOrAddComponent<CanvasGroup>().Alpha = isLent ? Lent : 1;
        }
        SetSelected(isSelected);

        static void Tell(TextLabel label, int? amount, ShowTitleDescriptionCallback? explain)
        {
            var badge = (Component)label.Transform.Parent!;
            badge.SceneObject.SetActive(amount != null);
            if (amount is not { } number) return;
            label.Text = Numbers.Write(number);
            badge.Explain(explain);
        }
    }

    public void SetSelected(bool highlighted) => this.Style(highlighted ? "line.gold" : "line");

    public override void ReturnToPool()
    {
        ReturnHeroes();
        _lastData = null;
        base.ReturnToPool();
    }

    protected override void Build()
    {
        var column = this.AsStack(8, "line");
        column.Padding = new(16, 16, 12, 12);
        // The background of the name has the colours of the faction.
        _banner = Ground("white/30", 0);
        _edge = Ground("white/80", 76);
        var head = Row(this, 12);
        _sign = Sign("flag", "white", head, 52);
        _name = Text("", "heading", head).Grow().SceneObject.Add<Localize>();
        _score = Badge("star");
        _summons = Badge("people");
        _lent = Badge("gift");
        ((Component)_lent.Transform.Parent!).Explain(rows => rows.AddDescription(KalnLocalization.SyncPvp.SyncPvP_SelectFaction_Tooltip_Info));
        _units = Shape.New<RectTransform>("Units", "", this).Size(0, HeroWidgetView.Height * Scale);
        // The heroes leave only gaps in the widget, which keys can't select, so that the head reacts as well.
        head.Tap(HandleOnClick);
        this.Tap(HandleOnClick);

        Image Ground(string color, float above)
        {
            var ground = Shape.New<Image>("Colour", "", this).Stretch();
            (ground.Sprite, ground.Color, ground.RaycastTarget) = (Sprite.White, Theme.Color(color), false);
            (ground.RectTransform.AnchorMin, ground.RectTransform.AnchorMax) = (new(0, 1), new(1, 1));
            (ground.RectTransform.OffsetMin, ground.RectTransform.OffsetMax) = (new(6, -80), new(-6, -6 - above));
            return ground;
        }

        TextLabel Badge(string sign)
        {
            var badge = Row(head, 8, "pill");
            badge.Padding = new(12, 16, 4, 4);
            Sign(sign, "gold", badge, 30);
            return Text("", "number", badge);
        }
    }

    private void ReturnHeroes()
    {
        // The cards of the heroes become opaque again before other widgets use them.
        foreach (var group in _units.GetInChildren<CanvasGroup>(inactive: true)) group.Alpha = 1;
        WidgetPool.ReturnAllTrackedInstances(this);
    }

    private void Describe(HeroWidget widget, IUnitModel unit) => TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(widget.SceneObject, unit, null);

    private void HandleOnClick()
    {
        if (_lastData != null) _lastData.OnClicked(_lastData);
    }
}
