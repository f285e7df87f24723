using Art;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The small portraits of all units of a side. Units that can still act have a golden frame.</summary>
internal sealed class UnitPortraits
{
    private const int UnitsInRow = 7, MostInRow = 10, MostUnits = 14;
    private const float PortraitSize = 52, Top = 142;

    /// <summary>The size of a row. Two full rows leave room for the machine between them, which stands behind the board.</summary>
    private const float Edge = 16, RowWidth = 406, RowHeight = 80;

    /// <summary>
    /// The layout in a wide window, where the portraits stand beside the panel about the turn: the distances of the nearest portrait from the window's middle, with and without another panel between them, and the scales.
    /// </summary>
    private const float FromMiddle = 306, FromChip = 436, TopInWide = 44, LargerInWide = 1.4f, LargestInWide = 2.2f, Upwards = 24;
    private const int LeastInWide = 5;

    /// <summary>The layout on a tray beside the end of the board, where the first unit is nearest to the board.</summary>
    private const int InRowOfTray = 3, RowsOverMachine = 2, MostRowsOnTray = 3;
    private const float Pad = 10, CrownAbove = 16, TopOverMachine = 150;

    private readonly List<Slot> _slots = [];
    private readonly RectTransform _place;
    private readonly Image _tray;
    private readonly bool _isOwn;
    private int _shown;

    /// <param name="tray">The background of the portraits beside the board.</param>
    public UnitPortraits(RectTransform place, Image tray, bool isOwn)
    {
        (_place, _tray, _isOwn) = (place, tray, isOwn);
        for (var i = 0; i < MostUnits; i++) _slots.Add(new(place, isOwn));
    }

    public bool IsAnybodyShown => _shown > 0;

    /// <summary>The unit whose portrait is at this point of the screen; null without one.</summary>
    public UnitView? Find(Vector2 screenPoint) => _slots.Take(_shown).FirstOrDefault(slot => slot.IsAt(screenPoint))?.Unit;

    /// <summary>Begins a new list. It has to be followed by all units and then by <see cref="Arrange"/>.</summary>
    public void Begin() => _shown = 0;

    public void Add(UnitView unit, bool canAct)
    {
        if (_shown < _slots.Count) _slots[_shown++].Show(unit, canAct);
    }

    /// <param name="isRoundAlone">Whether only the round stands between the portraits of both sides.</param>
    /// <param name="isCornerTaken">Whether another panel occupies the enemies' corner.</param>
    /// <param name="hasMachines">Whether machines stand beside the ends of the board.</param>
    public void Arrange(bool isRoundAlone, bool isCornerTaken, bool hasMachines)
    {
        _tray.SceneObject.SetActive(BattleShape.HasCorners && _shown > 0);
        for (var i = _shown; i < _slots.Count; i++) _slots[i].Hide();
        if (BattleShape.HasCorners) ArrangeOnTray(hasMachines);
        else if (BattleShape.IsWide && !isRoundAlone) ArrangeFromMiddle(_isOwn || !isCornerTaken ? FromMiddle : FromChip);
        else ArrangeInRow(Edge, Top, ScaleOfRow, isFromMiddle: false);
    }

    /// <summary>The number of portraits in a row. Up to a limit further ones make the row smaller, because a second row would cover the far end of the board.</summary>
    private int InRow => Math.Clamp(_shown, UnitsInRow, MostInRow);
    private float ScaleOfRow => (float)UnitsInRow / InRow;

    /// <summary>Arranges the portraits from the middle of the window outwards, larger if the board leaves room above it.</summary>
    private void ArrangeFromMiddle(float from)
    {
        var scale = LargerInWide * ScaleOfRow;
        var widest = (BattleShape.Half - Edge - from) * UnitsInRow / (RowWidth * Math.Max(_shown, LeastInWide));
        var larger = Math.Clamp(MathF.Min(widest, scale + BattleShape.AroundBoard.Above / BattleShape.Unit / RowHeight), scale, LargestInWide);
        ArrangeInRow(from, TopInWide - (larger - scale) * Upwards, larger, isFromMiddle: true);
    }

    private void ArrangeInRow(float from, float top, float scale, bool isFromMiddle)
    {
        var inRow = InRow;
        for (var i = 0; i < _shown; i++) _slots[i].Place(new(from + i % inRow * scale * RowWidth / UnitsInRow, top + i / inRow * scale * RowHeight), scale, isFromMiddle);
    }

    /// <summary>Arranges the portraits beside the middle of the board. If a machine stands there, the portraits are placed above the machine. Many portraits become smaller.</summary>
    private void ArrangeOnTray(bool hasMachines)
    {
        const float cell = RowWidth / UnitsInRow, gap = cell - PortraitSize, end = BattleShape.CornerWidth - BattleStatusHud.BesideBoard;
        var inRow = InRowOfTray;
        while (_shown > inRow * (hasMachines && inRow == InRowOfTray ? RowsOverMachine : MostRowsOnTray)) inRow++;
        var scale = (BattleStatusHud.InCorner - 2 * Pad) / (inRow * cell);
        var rows = (_shown + inRow - 1) / inRow;
        if (rows > 0) inRow = (_shown + rows - 1) / rows;
        var above = _slots[0].HasCrown ? Pad + CrownAbove * scale : Pad;
        var size = new Vector2(inRow * cell * scale + 2 * Pad, above + rows * RowHeight * scale);
        var top = hasMachines ? TopOverMachine : BattleShape.AroundBoard.Middle / BattleShape.Unit - size.Y / 2 + _place.AnchoredPosition.Y;
        At(_tray, _isOwn ? Align.UpperLeft : Align.UpperRight, _isOwn ? end - size.X : size.X - end, _place.AnchoredPosition.Y - top, size.X, size.Y);
        for (var i = 0; i < _shown; i++)
        {
            // An incomplete last row is centred.
            var missing = Math.Max(0, (i / inRow + 1) * inRow - _shown);
            var fromEnd = (i % inRow + 1 + missing / 2f) * cell - gap / 2;
            _slots[i].Place(new(end - Pad - fromEnd * scale, top + above + (gap / 2 + i / inRow * RowHeight) * scale), scale, isFromMiddle: false);
        }
    }

    /// <summary>A small portrait with a bar for the unit's remaining health.</summary>
    private sealed class Slot
    {
        private readonly Image _face, _frame, _health, _crown;
        private readonly bool _isOwn;
        private string _unitId = null!;
        private bool? _isMarked;

        public UnitView Unit { get; private set; } = null!;

        public Slot(Component parent, bool isOwn)
        {
            _isOwn = isOwn;
            _face = At(Shape.New<Image>("Portrait", "icon", parent), isOwn ? Align.UpperLeft : Align.UpperRight, 0, 0, PortraitSize, PortraitSize);
            _frame = Shape.New<Image>("Frame", "frame", _face).Stretch(-3, -3, -3, -3);
            var bar = Panel("bar", _face, Align.LowerCenter, 0, -17, PortraitSize + 4, 16);
            UnitBarParts.Lost(bar).Stretch(2, 2, 2, 2).Color = UnitBarParts.LostOf(UnitBarParts.Health(!isOwn));
            _health = Shape.New<Image>("Fill", isOwn ? "bar.fill" : "bar.fill.enemy", bar).Stretch(2, 2, 2, 2);
            _crown = Sign("crown", "ink", _face, Align.UpperCenter, 0, 22, 46);
            Sign("crown", "gold", _crown, Align.MiddleCenter, 0, 0, 36);
            Hide();
        }

        public void Show(UnitView unit, bool canAct)
        {
            if (_unitId != unit.UnitId) _face.Sprite = unit.Sprite ?? UnitArt.Portrait(unit.UnitId, 256);
            if (_isMarked != canAct) _frame.Style(canAct ? "frame.highlight" : _isOwn ? "frame.own" : "frame.enemy");
            (_unitId, _isMarked, Unit) = (unit.UnitId, canAct, unit);
            var left = Math.Clamp((float)unit.Health / Math.Max(1, unit.MaximumHealth), 0, 1);
            _health.RectTransform.AnchorMax = new(HealthBarWithPredictionSection.Seen(left), 1);
            _crown.SceneObject.SetActive(unit.IsShownAsBoss);
            _face.SceneObject.SetActive(true);
        }

        public bool IsAt(Vector2 screenPoint) => _face.SceneObject.ActiveInHierarchy && _face.RectTransform.Contains(screenPoint);
        public bool HasCrown => _crown.SceneObject.ActiveSelf;

        /// <param name="at">The distance from the top, and from the window's edge inwards or from its middle outwards.</param>
        public void Place(Vector2 at, float scale, bool isFromMiddle)
        {
            var (place, goesLeft) = (_face.RectTransform, _isOwn == isFromMiddle);
            var begin = isFromMiddle ? 0.5f : _isOwn ? 0 : 1;
            (place.AnchorMin, place.AnchorMax, place.Pivot) = (new(begin, 1), new(begin, 1), new(goesLeft ? 1 : 0, 1));
            place.AnchoredPosition = new(goesLeft ? -at.X : at.X, -at.Y);
            _face.Transform.LocalScale = new(scale);
        }

        public void Hide() => _face.SceneObject.SetActive(false);
    }
}
