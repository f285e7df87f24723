using Engine;

namespace KalnClient;

/// <summary>The bars and icons over a unit on the board.</summary>
internal interface IOverUnit
{
    /// <summary>The rectangles by which players recognise the unit and its state, in pixels.</summary>
    IEnumerable<Rect> Places { get; }
}

/// <summary>Words that stand over the board for long. Texts about units keep away from them.</summary>
internal interface IOverBoard
{
    /// <summary>The rectangle of the words in pixels; null while they can't be seen.</summary>
    Rect? Place { get; }
}

/// <summary>Finds places for texts about units on the board where they cover no faces, bars or numbers.</summary>
internal sealed class UnitRoom
{
    private const int Across = 12, Up = 16, Down = 8, TailParts = 6, Aside = 26;
    private const float Step = 26, Gap = 6, Covering = 8, Below = 70, Crossing = 25, Nudge = 10, OverFace = 10, OfFigure = 0.74f;

    /// <summary>The penalties for covering other texts, for covering faces, for covering the rest of other units, for standing nearer to another unit, and for covering texts instead of faces.</summary>
    private const float OverWords = 30, OverFaces = 10, OverOthers = 0.25f, Mistaken = 0.6f, MoreThanFaces = 5;

    /// <summary>The width of the bars over a unit, in canvas units and in those of the world. They fit between the heads of two units that stand in front of it side by side.</summary>
    internal const float BarWidth = 64, BarWidthInWorld = 1.6f;

    /// <summary>The possible offsets in canvas units, the shortest first.</summary>
    private static readonly Vector2[] _ways =
        [.. from x in Enumerable.Range(-Aside, 2 * Aside + 1) from y in Enumerable.Range(-Aside, 2 * Aside + 1) let way = new Vector2(x, y) * Nudge orderby way.LengthSquared() select way];

    /// <summary>The places that are tried for the name of an ability, how far arms reach beside a figure, and how near a name needs no pointer.</summary>
    private const int NameRows = 18, NameColumns = 14;
    private const float NameStep = 14, AroundFigure = 16, CloseName = 24;

    /// <summary>The penalties for a name below its unit, for each step aside of it, and for covering anything that is read or looked at.</summary>
    private const float BelowName = 30, AsideName = 0.3f, OverRead = 0.5f;

    /// <summary>The height of a number beside a body and its distance from the unit's rectangle, in parts of that, the distance that it keeps from others, the heights over their heads and under their bars that it leaves free, and the part of it that may lie on them.</summary>
    private const float BesideBody = 0.36f, OfArms = 0.2f, Around = 18, OverHead = 26, UnderBar = 14, Touches = 0.15f;

    /// <summary>The penalties for a number beside its unit, and for covering other texts.</summary>
    private const float ForBeside = 0.08f, OverNumber = 3;

    /// <summary>How far a number steps aside of others, in canvas units, and the penalties for each of these, for covering other texts, and for covering faces and bars.</summary>
    private const float MostStep = 40, LeastStep = 4, ForStep = 0.004f, OnText = 12, OnFace = 3;

    private readonly List<Rect> _cells = [], _places = [];
    private int _frame = -1;

    /// <summary>The rectangles of all units on the screen, from their bars to their faces, in pixels.</summary>
    public List<Rect> Cells
    {
        get
        {
            if (_frame == Clock.Frame) return _cells;
            _frame = Clock.Frame;
            _cells.Clear();
            _places.Clear();
            foreach (var unit in SceneObject.FindAll<IOverUnit>())
            {
                Rect? cell = null;
                foreach (var place in unit.Places)
                {
                    _places.Add(place);
                    cell = cell is { } before ? Rect.MinMax(Vector2.Min(before.Min, place.Min), Vector2.Max(before.Max, place.Max)) : place;
                }
                if (cell is { } whole) _cells.Add(whole);
            }
            return _cells;
        }
    }

    /// <summary>Finds the nearest place that covers the least. Places above the unit are preferred to those below.</summary>
    /// <param name="about">The rectangle of the unit that the text is about.</param>
    /// <param name="unit">The number of pixels of a canvas unit.</param>
    /// <param name="others">The rectangles of other texts.</param>
    /// <returns>The lower left corner in pixels.</returns>
    public Vector2 Find(Rect about, Vector2 size, float unit, IEnumerable<Rect> others)
    {
        var faces = Cells.Count;
        // Faces and bars are read like texts, and what is between them isn't.
        List<Rect> taken = [.. Cells, .. _places, .. others];
        var (free, top) = (Free, MathF.Max(about.Max.Y, Own(about).Max.Y));
        var (best, least) = (Vector2.Zero, float.MaxValue);
        for (var row = -Down; row <= Up; row++)
            for (var column = -Across; column <= Across; column++)
            {
                var at = new Vector2(about.Center.X - size.X / 2 + column * Step * unit, row >= 0 ? top + (Gap + row * Step) * unit : about.Y - size.Y - (Gap - (row + 1) * Step) * unit);
                at = Vector2.Clamp(at, free.Min, Vector2.Max(free.Min, free.Max - size));
                Rect place = new(at, size);
                var cost = Vector2.Distance(place.Center, about.Center) / unit + (row < 0 ? Below : 0);
                var (tail, way) = (Vector2.Clamp(about.Center, place.Min, place.Max), about.Center - Vector2.Clamp(about.Center, place.Min, place.Max));
                foreach (var (index, other) in taken.Index())
                {
                    if (cost >= least) break;
                    // Covering a text counts more than covering a face.
                    cost += Common(place, other) / (unit * unit) / Covering * (index < faces ? 1 : MoreThanFaces);
                    for (var i = 1; i < TailParts; i++)
                        if (tail + way * i / TailParts is var part && other.Contains(part) && !about.Contains(part)) cost += Crossing;
                }
                if (cost < least) (best, least) = (at, cost);
            }
        return best;
    }

    /// <summary>Finds the place of an ability's name near its unit where it covers nobody: over free tiles above or below, or beside it, or above the whole group.</summary>
    /// <param name="about">The rectangle of the unit that uses the ability.</param>
    /// <param name="unit">The number of pixels of a canvas unit.</param>
    /// <param name="words">The rectangles of other texts.</param>
    /// <returns>The lower left corner in pixels, and whether the name stands right at its unit, so that it needs no pointer.</returns>
    public (Vector2 At, bool IsClose) ForName(Rect about, Vector2 size, float unit, IEnumerable<Rect> words)
    {
        var (own, free) = (Own(about), Free);
        // Arms and weapons reach further than faces and bars.
        var around = new Vector2(AroundFigure, 0) * unit;
        List<Rect> taken = [.. Cells.Select(it => Rect.MinMax(it.Min - around, it.Max + around)), AtRest(about), .. _places, .. words];
        var whole = Rect.MinMax(Vector2.Min(own.Min, about.Min), Vector2.Max(own.Max, AtRest(about).Max));
        var (best, least) = (Vector2.Zero, float.MaxValue);
        for (var row = -NameRows; row <= NameRows; row++)
            for (var column = -NameColumns; column <= NameColumns; column++)
            {
                var y = row >= 0 ? whole.Max.Y + (Gap + row * NameStep) * unit : whole.Y - size.Y - (Gap - (row + 1) * NameStep) * unit;
                Try(new(whole.Center.X - size.X / 2 + column * NameStep * unit, y));
            }
        for (var row = 0; row <= 4; row++)
        {
            var y = float.Lerp(whole.Y, whole.Max.Y - size.Y, row / 4f);
            Try(new(whole.Max.X + (AroundFigure + Gap) * unit, y));
            Try(new(whole.X - (AroundFigure + Gap) * unit - size.X, y));
        }
        return (best, Away(new(best, size)).Length() < CloseName * unit);

        Vector2 Away(Rect place) => Vector2.Max(Vector2.Zero, Vector2.Max(whole.Min - place.Max, place.Min - whole.Max));

        void Try(Vector2 at)
        {
            Rect place = new(Vector2.Clamp(at, free.Min, Vector2.Max(free.Min, free.Max - size)), size);
            var (away, aside) = (Away(place), MathF.Abs(place.Center.X - whole.Center.X));
            var cost = (away.Length() + AsideName * aside) / unit + (place.Center.Y < whole.Center.Y ? BelowName : 0);
            foreach (var other in taken)
            {
                if (cost >= least) return;
                cost += Common(place, other) / (unit * unit) * OverRead;
            }
            if (cost < least) (best, least) = (place.Min, cost);
        }
    }

    /// <summary>The lower edge of numbers above a unit, in pixels. They leave its hat free.</summary>
    /// <param name="about">The rectangle of the unit that the number is about.</param>
    public float TopOf(Rect about, float unit)
    {
        // A struck unit is thrown about, but comes back to its tile.
        return Math.Clamp(Own(about).Max.Y, AtRest(about).Max.Y, about.Max.Y) + OverFace * unit;
    }

    /// <summary>The place of a number: over the middle of its unit, or beside the head where the battle's interface begins above it.</summary>
    /// <param name="about">The rectangle of the unit that the number is about.</param>
    /// <param name="unit">The number of pixels of a canvas unit.</param>
    /// <returns>The lower left corner in pixels.</returns>
    public Vector2 Over(Rect about, Vector2 size, float unit)
    {
        var top = TopOf(about, unit);
        if (top + size.Y <= Free.Max.Y) return new(about.Center.X - size.X / 2, top);
        // All of them stand on the same side, so that nobody takes one for that of a neighbour.
        return new(about.Max.X + size.X > Free.Max.X ? about.X - size.X : about.Max.X, AtRest(about).Max.Y - size.Y);
    }

    /// <summary>The place of a number that nobody takes for that of another unit: over its own one, or beside the body if others stand around the place over the head.</summary>
    /// <param name="about">The rectangle of the unit that the number is about.</param>
    /// <param name="unit">The number of pixels of a canvas unit.</param>
    /// <param name="words">The rectangles of other texts.</param>
    /// <returns>The lower left corner in pixels.</returns>
    public Vector2 ForNumber(Rect about, Vector2 size, float unit, IEnumerable<Rect> words)
    {
        // Whatever stands right over a head or under a bar is taken for the number of that unit.
        var (arms, over, under) = (new Vector2(AroundFigure / 2, 0) * unit, new Vector2(0, OverHead) * unit, new Vector2(0, UnderBar) * unit);
        List<Rect> others = [.. Cells.Where(it => !about.Contains(it.Center)).Select(it => Rect.MinMax(it.Min - arms - under, it.Max + arms + over))], read = [.. words];
        var (best, least) = (Vector2.Zero, float.MaxValue);
        var (beside, away) = (about.Y + BesideBody * about.Height - size.Y / 2, OfArms * about.Width);
        Try(Over(about, size, unit), 0);
        Try(new(about.X - away - size.X, beside), ForBeside);
        Try(new(about.Max.X + away, beside), ForBeside);
        return best;

        void Try(Vector2 at, float cost)
        {
            if (at.X < 0 || at.X + size.X > Display.Size.X) cost += 1;
            var around = new Vector2(Around * unit);
            Rect place = new(at, size), wide = new(at - around, size + 2 * around);
            cost += (others.Sum(it => Common(wide, it)) + OverNumber * read.Sum(it => Common(place, it))) / (size.X * size.Y);
            if (cost < least) (best, least) = (at, cost);
        }
    }

    /// <summary>The place next to the wanted one, in the same row, where a number covers no other texts, and as little as possible of faces and bars.</summary>
    /// <param name="unit">The number of pixels of a canvas unit.</param>
    /// <param name="words">The rectangles of other texts.</param>
    /// <returns>The lower left corner in pixels.</returns>
    public Vector2 InRow(Rect wanted, float unit, IEnumerable<Rect> words)
    {
        List<Rect> read = [.. words];
        if (!read.Exists(it => Common(wanted, it) > 0) || Cells.Count == 0) return wanted.Min;
        var (best, least) = (wanted.Min, float.MaxValue);
        for (var step = -MostStep; step <= MostStep; step += LeastStep)
        {
            Rect place = new(wanted.Min + new Vector2(step * unit, 0), wanted.Size);
            var cost = MathF.Abs(step) * ForStep + (OnFace * _places.Sum(it => Common(place, it)) + OnText * read.Sum(it => Common(place, it))) / (wanted.Width * wanted.Height);
            if (cost < least) (best, least) = (place.Min, cost);
        }
        return best;
    }

    /// <summary>Whether a text covers more than the edge of a unit that it is not about.</summary>
    /// <param name="about">The rectangle of the unit that the text is about.</param>
    public bool IsOnOther(Rect text, Rect about) => Cells.Exists(it => !about.Contains(it.Center) && Common(text, it) > Touches * text.Width * text.Height);

    /// <summary>The rectangle of the unit itself. Squads and objects may have none.</summary>
    private Rect Own(Rect about) => Cells.Count == 0 ? about : Cells.MinBy(it => Vector2.DistanceSquared(it.Center, about.Center));

    /// <summary>The part of a unit's rectangle that the figure fills while it stands.</summary>
    private static Rect AtRest(Rect about) => about with { Height = about.Height * OfFigure };

    /// <summary>Finds the place next to the wanted one that covers no other texts, as little as possible of faces and bars, and is not nearer to another unit.</summary>
    /// <param name="about">The rectangle of the unit that the text is about.</param>
    /// <param name="unit">The number of pixels of a canvas unit.</param>
    /// <returns>The lower left corner in pixels.</returns>
    public Vector2 Near(Rect wanted, Rect about, float unit, IEnumerable<Rect> words)
    {
        var own = Own(about);
        List<Vector2> middles = [.. Cells.Where(it => it != own).Select(static it => it.Center)];
        List<(Rect Place, float Weight)> taken = [.. words.Select(static it => (it, OverWords)), .. _places.Select(static it => (it, OverFaces)), (AtRest(about), OverFaces), .. Cells.Where(it => it != own).Select(static it => (it, OverOthers))];
        // Units at the edge may stand outside the free area, and what is told over their heads as well.
        var top = MathF.Max(wanted.Max.Y, Cells.Count == 0 ? 0 : Cells.Max(static it => it.Max.Y) + wanted.Height + OverFace * unit);
        var free = Rect.MinMax(Vector2.Min(Free.Min, about.Min), Vector2.Max(Free.Max, about.Max with { Y = top }));
        var (best, least) = (wanted.Min, float.MaxValue);
        foreach (var way in _ways)
        {
            var cost = way.Length();
            if (cost >= least) break;
            Rect place = new(Vector2.Clamp(wanted.Min + way * unit, free.Min, Vector2.Max(free.Min, free.Max - wanted.Size)), wanted.Size);
            var away = Vector2.Distance(place.Center, Vector2.Clamp(place.Center, own.Min, own.Max));
            foreach (var other in middles) cost += MathF.Max(0, away - Vector2.Distance(place.Center, other)) / unit * Mistaken;
            foreach (var (other, weight) in taken)
            {
                if (cost >= least) break;
                // In a pile several slight touches are better than one text or face that can't be read.
                var common = Common(place, other);
                cost += common / (unit * unit) * weight * common / MathF.Min(place.Width * place.Height, other.Width * other.Height);
            }
            if (cost < least) (best, least) = (place.Min, cost);
        }
        return best;
    }

    /// <summary>The distance in pixels from the middle of a text above a unit to the next unit beside it. The text can be as wide as that without touching its neighbour's.</summary>
    public float Beside(Rect place)
    {
        var least = float.MaxValue;
        foreach (var cell in Cells)
        {
            var away = MathF.Abs(cell.Center.X - place.Center.X);
            // A nearer rectangle is that of the unit itself or of one behind it.
            if (away > place.Height && MathF.Min(cell.Max.Y, place.Max.Y) - MathF.Max(cell.Y, place.Y) > place.Height / 3) least = MathF.Min(least, away);
        }
        return least;
    }

    /// <summary>The scale of texts above a figure, which grow with the figure.</summary>
    /// <param name="height">The height of the canvas.</param>
    public static float ScaleFor(Camera camera, float height) => Math.Clamp(BarWidthInWorld / BarWidth * height / (2 * camera.Size), 0.8f, 3);

    /// <summary>The area that two rectangles share, in square pixels.</summary>
    public static float Common(Rect a, Rect b)
    {
        var both = Vector2.Min(a.Max, b.Max) - Vector2.Max(a.Min, b.Min);
        return both.X <= 0 || both.Y <= 0 ? 0 : both.X * both.Y;
    }

    /// <summary>The area of the screen that the battle's interface leaves free.</summary>
    public static Rect Free => BattleShape.IsWide
        ? new(0, Display.Size.Y * 0.2f, Display.Size.X, Display.Size.Y * (0.8f - BattleShape.ShareOf(BattleShape.BarHeight))) : new(0, Display.Size.Y * 0.17f, Display.Size.X, Display.Size.Y * 0.69f);
}
