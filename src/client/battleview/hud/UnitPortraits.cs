using Art;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>All units of one side, as small portraits; those that can still act have a golden frame.</summary>
internal sealed class UnitPortraits
{
    private const int UnitsInRow = 7, MostInRow = 10, MostUnits = 14;
    private const float PortraitSize = 52, Top = 142;

    /// <summary>A full row on each side leaves room for the machine that stands between them, behind the board.</summary>
    private const float Edge = 16, RowWidth = 406, RowHeight = 80;

    /// <summary>The same in a wide window, where the portraits stand beside whose turn it is: from the middle of the window to the nearest, with and without something between, and how much larger they are.</summary>
    private const float FromMiddle = 306, FromChip = 436, TopInWide = 44, LargerInWide = 1.4f, LargestInWide = 2.2f, Upwards = 24;
    private const int LeastInWide = 5;

    /// <summary>The same on a tray beside the end of the board: whoever comes first stands nearest to it.</summary>
    private const int InRowOfTray = 3, RowsOverMachine = 2, MostRowsOnTray = 3;
    private const float Pad = 10, CrownAbove = 16, TopOverMachine = 150;

    private readonly List<Slot> _slots = [];
    private readonly RectTransform _place;
    private readonly Image _tray;
    private readonly bool _isOwn;
    private int _shown;

    /// <param name="tray">What the portraits lie on beside the board.</param>
    public UnitPortraits(RectTransform place, Image tray, bool isOwn)
    {
        (_place, _tray, _isOwn) = (place, tray, isOwn);
        for (var i = 0; i < MostUnits; i++) _slots.Add(new(place, isOwn));
    }

    public bool IsAnybodyShown => _shown > 0;

    /// <summary>Whose portrait is there.</summary>
    public UnitView? Find(Vector2 screenPoint) => _slots.Take(_shown).FirstOrDefault(slot => slot.IsAt(screenPoint))?.Unit;

    /// <summary>To be followed by each unit, and then by <see cref="Arrange"/>.</summary>
    public void Begin() => _shown = 0;

    public void Add(UnitView unit, bool canAct)
    {
        if (_shown < _slots.Count) _slots[_shown++].Show(unit, canAct);
    }

    /// <param name="isRoundAlone">Only the round stands between both sides.</param>
    /// <param name="isCornerTaken">Something else stands in the enemies' corner.</param>
    /// <param name="hasMachines">They stand beside the ends of the board.</param>
    public void Arrange(bool isRoundAlone, bool isCornerTaken, bool hasMachines)
    {
        _tray.SceneObject.SetActive(BattleShape.HasCorners && _shown > 0);
        for (var i = _shown; i < _slots.Count; i++) _slots[i].Hide();
        if (BattleShape.HasCorners) ArrangeOnTray(hasMachines);
        else if (BattleShape.IsWide && !isRoundAlone) ArrangeFromMiddle(_isOwn || !isCornerTaken ? FromMiddle : FromChip);
        else ArrangeInRow(Edge, Top, ScaleOfRow, isFromMiddle: false);
    }

    /// <summary>A few more become smaller, since a second row would stand before the far end of the board.</summary>
    private int InRow => Math.Clamp(_shown, UnitsInRow, MostInRow);
    private float ScaleOfRow => (float)UnitsInRow / InRow;

    /// <summary>Where the board leaves room above it they take it.</summary>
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

    /// <summary>Beside the middle of the board; or above, and smaller if they are many, where machines stand there.</summary>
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
            // The last row may have fewer, which stand in its middle.
            var missing = Math.Max(0, (i / inRow + 1) * inRow - _shown);
            var fromEnd = (i % inRow + 1 + missing / 2f) * cell - gap / 2;
            _slots[i].Place(new(end - Pad - fromEnd * scale, top + above + (gap / 2 + i / inRow * RowHeight) * scale), scale, isFromMiddle: false);
        }
    }

    /// <summary>A small portrait with what is left of the unit's health.</summary>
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

        /// <param name="at">How far down, and from its side's edge of the window inwards, or from its middle outwards.</param>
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
