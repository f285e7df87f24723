using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows any number of units to pick from. Only the visible ones have widgets.</summary>
public sealed class UnitGrid : Behaviour
{
    private const float Gap = 8, Scale = 0.82f, Width = HeroWidgetView.Width * Scale, RowHeight = HeroWidgetView.Height * Scale + Gap;

    /// <summary>The number of new widgets in each frame, as the first picture of a unit takes time.</summary>
    private const int NewInFrame = 4;

    /// <summary>The widgets of the visible units. Each has a place of its own, so that the widget itself is not changed for its next user.</summary>
    private readonly Dictionary<int, (RectTransform Place, HeroWidget Widget)> _widgets = [];
    private IReadOnlyList<IUnitModel> _units = [];
    private Action<HeroWidget, IUnitModel> _mark = null!;
    private ScrollRect _scroll = null!;

    /// <summary>The number of columns that fit.</summary>
    private int _columns = 1;

    public IWidgetPool WidgetPool = null!;
    public HeroWidget.Options Options;
    public Action<IUnitModel>? OnTapped;

    /// <param name="mark">Shows on a widget whether its unit is picked.</param>
    public void Load(IReadOnlyList<IUnitModel> units, Action<HeroWidget, IUnitModel> mark)
    {
        Clear();
        (_units, _mark) = (units, mark);
        FitContent();
    }

    public void Refresh()
    {
        foreach (var (i, (_, widget)) in _widgets) _mark(widget, _units[i]);
    }

    public void Clear()
    {
        foreach (var i in _widgets.Keys.ToArray()) Remove(i);
        _units = [];
    }

    protected override void OnCreated()
    {
        _scroll = Shape.New<ScrollRect>("Scroll", "", this).Stretch();
        (_scroll.Edge, _scroll.Horizontal) = (ScrollEdge.Clamped, false);
        var content = Shape.New<RectTransform>("Content", "", _scroll);
        (content.AnchorMin, content.AnchorMax, content.Pivot, content.SizeDelta) = (new(0, 1), Vector2.One, new(0.5f, 1), default);
        _scroll.Content = content;
    }

    protected override void OnLateFrame()
    {
        if (Math.Max(1, (int)((RectTransform.Rect.Width + Gap) / (Width + Gap))) is var columns && columns != _columns)
        {
            _columns = columns;
            foreach (var i in _widgets.Keys.ToArray()) Remove(i);
            FitContent();
        }
        var top = _scroll.Content.AnchoredPosition.Y;
        var first = Math.Max(0, (int)(top / RowHeight)) * _columns;
        var end = Math.Min(_units.Count, (int)MathF.Ceiling((top + RectTransform.Rect.Height) / RowHeight) * _columns);
        foreach (var i in _widgets.Keys.Where(i => i < first || i >= end).ToArray()) Remove(i);
        var left = NewInFrame;
        for (var i = first; i < end && left > 0; i++)
        {
            if (_widgets.ContainsKey(i)) continue;
            var step = (_scroll.Content.Rect.Width - Width) / Math.Max(1, _columns - 1);
            var place = Slot($"Unit{i}", _scroll.Content, Align.UpperLeft, i % _columns * step, -(i / _columns) * RowHeight, Width, RowHeight - Gap);
            var widget = WidgetPool.GetInstance(GuiId.SandboxScreen, WidgetPool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height), place);
            widget.Transform.LocalScale = new(Scale, Scale, 1);
            _widgets.Add(i, (place, widget));
            widget.Load(_units[i], (_, unit) => OnTapped?.Invoke(unit), ButtonSoundGlobalConfigType.General, Options);
            widget.ShowDebugInfo();
            _mark(widget, _units[i]);
            left--;
        }
    }

    private void FitContent() => _scroll.Content.SizeDelta = new(0, (_units.Count + _columns - 1) / _columns * RowHeight);

    private void Remove(int i)
    {
        _widgets.Remove(i, out var shown);
        shown.Widget.ReturnToPool();
        Destroy(shown.Place.Parent!.SceneObject);
    }
}
