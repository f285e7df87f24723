/*
 * Lays out a small desert with three units under a tilted camera, and plays the chosen effect
 * where a tap's ray meets the ground. Open hands the camera and Spawn to Taps, which turns each
 * press into a place. The controls only change fields that Spawn reads, so a choice shows with the
 * next tap.
 */
using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Plays an effect where the ground is tapped. It shows whether the effect is too large, and whether it hides the unit there.</summary>
internal sealed class EffectTapPage : GalleryPage
{
    private const int Columns = 3, Rows = 4;
    private const float Pitch = 56, Far = 97;

    /// <summary>
    /// The chosen number counts in this shortened list, so it must not be used with
    /// EffectArt.Kinds.
    /// </summary>
    private static readonly string[] _kinds = [.. EffectArt.Kinds.Except(["trail", "beam", "flow"])];
    private int _kind;
    private Element _element = Element.Fire;

    public override string Name => "tapped";
    public override int Order => 33;

    public override void Open(GallerySheet sheet)
    {
        sheet.Caption = "Tap the ground";
        RenderSettings.Mood = Mood.Day;
        for (var column = -Columns; column <= Columns; column++)
            for (var row = -Rows; row <= Rows; row++)
            {
                // The sum is taken before the mask, which keeps it from 0 to 7 even below zero:
                // column -3 and row -4 give -13, and so 3.
                TileArt.Get("desert", "Plain", 0, column * 3 + row & 7).Transform.LocalPosition = TileArt.At(column, row);
                if ((column, row) is not ((-2, -2) or (0, 1) or (2, -1))) continue;
                var unit = PlanPage.Facing(new($"effect {column & 3}", Faction.All[column & 3], Plan.Fighter, (Weapon)(column & 3), Element.Steel, column & 3));
                unit.Transform.LocalPosition = TileArt.At(column, row);
            }
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.FieldOfView, camera.Near, camera.Far, camera.Background) = (24, 10, 200, Color.Rgb(0x2A3358));
        camera.Transform.LocalAngles = new(Pitch, 0, 0);
        // Moves the camera back along its own view so that it looks at the origin. The angles must
        // be set first, as Forward follows from them.
        camera.Transform.Position = -camera.Transform.Forward * Far;
        var taps = Shape.New<HitArea>("Ground", "", sheet.Body).Stretch(0, 0, 0, 0).SceneObject.Add<Taps>();
        (taps.Camera, taps.Spawn) = (camera, Spawn);
        // Plays one effect at the origin, so the page is not empty before the first tap.
        Spawn(default);
        sheet.Controls =
        [
            new DebugChoice("Effect", _kinds, () => _kind, to => _kind = to),
            new DebugChoice("Element", Enum.GetNames<Element>(), () => (int)_element, to => _element = (Element)to),
        ];
    }

    private void Spawn(Vector3 place) => EffectArt.Get(_kinds[_kind], _element).Transform.Position = place;

    private sealed class Taps : Behaviour, IPointerDown
    {
        internal Camera Camera = null!;
        internal Action<Vector3> Spawn = null!;

        public void OnPointerDown(PointerEvent e)
        {
            var ray = Camera.ScreenRay(e.Position);
            // Follows the ray to height 0. From height 80 with a direction of -0.8 the quotient is
            // -100, so the point lies 100 steps along the ray. A level ray would divide by zero,
            // which the steep camera avoids.
            Spawn(ray.Origin - ray.Direction * (ray.Origin.Y / ray.Direction.Y));
        }
    }
}
