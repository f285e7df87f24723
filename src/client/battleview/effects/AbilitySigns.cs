using System.Runtime.CompilerServices;
using Art;
using Engine;

namespace KalnClient;

/// <summary>Shows which unit's ability works where no text names it: the ability's symbol appears on a plate beside the unit, where it covers no other unit, with a tail that points to its owner.</summary>
internal static class AbilitySigns
{
    private const int Directions = 16;
    private const float NearestView = 17, LargestFactor = 1.35f, OfGiants = 2, Scale = 0.45f;

    /// <summary>How far a sign stands before the units, towards the camera.</summary>
    private const float Ahead = 9;

    /// <summary>Measures in world units as seen by the player: from a figure's feet to its middle, and half of the area that it covers with its bars.</summary>
    private const float MiddleOfFigure = 1.1f, HalfWidth = 1.45f, HalfHeight = 1.9f;

    /// <summary>The costs by which the place of a sign is chosen: for covering a figure, for the distance from the owner, for standing above him and for leaving the free part of the screen.</summary>
    private const float Covering = 9, Away = 1, Above = 1.2f, Outside = 40;

    private static readonly float[] _ways = [2.5f, 3.2f, 4.1f, 5.2f, 6.6f];

    private static readonly ConditionalWeakTable<World, List<SignPlate>> _shown = [];

    /// <summary>Removes the sign of a unit, whose ability is named now.</summary>
    public static void Leave(AUnitView unit)
    {
        if (!IsNamed(unit) || !_shown.TryGetValue(World.Current, out var shown)) return;
        foreach (var sign in shown)
            if (sign != null && sign.SceneObject.ActiveInHierarchy && sign.About.Owner == unit) sign.Leave();
    }

    private static bool IsNamed(AUnitView unit) => Globals.Get()?.menuSystems?.FlyoutManager is FlyoutManager flyouts && flyouts.IsNamed(unit.GetPivotPoint(UnitViewPivotPoint.Head));

    /// <param name="size">The sign's size: 1 for an ability that a unit uses on purpose, less for one that works by itself.</param>
    /// <param name="ability">The name of the ability, or the common beginning of several names; null to use the symbol's name.</param>
    public static void Show(IKalnGameViews? views, IBoardElementView? owner, string? thing, Element element, float size = 1, string? ability = null)
    {
        if (string.IsNullOrEmpty(thing) || owner is null or AUnitView { IsDisposed: true } || views?.GameCamera?.MainCamera is not { } camera || camera == null) return;
        if (owner is AUnitView named && IsNamed(named)) return;
        ability ??= thing;
        var eye = camera.Transform;
        // The sign grows with the camera's distance, so that it stays readable.
        size *= Scale * Math.Clamp(camera.Size / NearestView, 1, LargestFactor);
        var wide = HalfWidth * (owner is AUnitView { IsMultiTile: true } ? OfGiants : 1);
        var (right, up) = (eye.Right, eye.Up);
        var middle = Seen(owner.Position) + new Vector2(0, owner is TileView ? 0 : MiddleOfFigure);
        List<(Vector2 Middle, Vector2 Half)> others = [];
        foreach (var unit in views.GetAllUnitViews())
            if (!unit.IsNullOrDisposed() && !unit.IsDead()) others.Add((Seen(unit.Position) + new Vector2(0, MiddleOfFigure), new Vector2(HalfWidth, HalfHeight) * (unit.IsMultiTile ? OfGiants : 1)));
        var shown = _shown.GetOrCreateValue(World.Current);
        shown.RemoveAll(static sign => sign == null || !sign.SceneObject.ActiveInHierarchy);
        foreach (var sign in shown)
        {
            // An ability that acts in several steps, or also changes an attack, shows its sign only once.
            if (sign.About.Owner == owner && (sign.About.Ability.StartsWith(ability, StringComparison.Ordinal) || ability.StartsWith(sign.About.Ability, StringComparison.Ordinal)))
            {
                sign.Stay();
                return;
            }
            others.Add((Seen(sign.Transform.Position), new(SignPlate.Radius)));
        }
        // The sign has to stay in the part of the screen that the interface leaves free, and off the texts there.
        var (perUnit, centre) = (Display.Size.Y / (2 * camera.Size), Seen(eye.Position));
        var free = UnitRoom.Free;
        var (least, most) = (ToPlane(free.Min), ToPlane(free.Max));
        if (Globals.Get()?.menuSystems?.FlyoutManager is FlyoutManager flyouts)
            foreach (var words in flyouts.Words) others.Add((ToPlane(words.Center), words.Size / (2 * perUnit)));

        var radius = SignPlate.Radius * size;
        var (best, cheapest) = (middle, float.MaxValue);
        foreach (var far in _ways)
            for (var i = 0; i < Directions; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / Directions);
                var place = middle + new Vector2(cos, sin) * far;
                var cost = far * Away + MathF.Max(0, sin) * Above;
                var inside = Vector2.Clamp(place, least + new Vector2(radius), most - new Vector2(radius));
                cost += Vector2.Distance(inside, place) * Outside;
                foreach (var (at, half) in others)
                {
                    var common = half + new Vector2(radius * 0.9f) - Vector2.Abs(at - place);
                    if (common is { X: > 0, Y: > 0 }) cost += Covering * MathF.Min(common.X, common.Y);
                }
                if (cost < cheapest) (best, cheapest) = (place, cost);
            }
        var way = best - middle;
        var plate = EffectPool.Get(AbilityArt.Sign(thing, element), owner.Position + right * way.X + up * (way.Y + (owner is TileView ? 0 : MiddleOfFigure)) - eye.Forward * Ahead, eye.Rotation).Get<SignPlate>()!;
        shown.Add(plate);
        plate.About = (owner, ability);
        plate.Point(-way * (1 - wide / way.Length()), size);

        Vector2 Seen(Vector3 place) => new(Vector3.Dot(place, right), Vector3.Dot(place, up));
        Vector2 ToPlane(Vector2 pixels) => centre + (pixels - Display.Size / 2) / perUnit;
    }
}
