using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>The base of pages with models in rows on a floor, each above its name.</summary>
public abstract class ModelPage : GalleryPage
{
    /// <summary>The width and the height of a model's cell in the world.</summary>
    protected virtual Vector2 Cell => new(6.3f, 7f);

    /// <summary>The angle in degrees by which the camera looks down.</summary>
    protected virtual float Pitch => 32;

    protected virtual Color Floor => Color.Rgb(0x2A3358);

    protected virtual Mood Light => Mood.Stage;

    /// <summary>The height of the feet above the caption, as a share of the cell's height.</summary>
    protected virtual float Foot => 0.33f;

    /// <summary>The distance from the feet down to the floor.</summary>
    protected virtual float Depth => 0.25f;

    /// <summary>Makes the ground of a model, a hexagon; null for models without one.</summary>
    protected virtual SceneObject? Place() => StageArt.Base();

    protected abstract IReadOnlyList<(string Name, Func<SceneObject> Make)> Models { get; }

    public override void Open(GallerySheet sheet)
    {
        var (wide, screen) = (GallerySheet.Screen.X, GallerySheet.Screen.Y);
        var columns = Math.Max(1, (int)MathF.Round(Columns * wide / 1080));
        var unit = Cell.X * columns / wide;                             // of the world, on a canvas unit
        var (free, sin) = ((screen - Gallery.Above - Gallery.Below) * unit, MathF.Sin(Pitch * MathF.PI / 180));
        var rows = Math.Max(1, (int)(free / Cell.Y + 0.04f));
        var high = free / rows;
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.Orthographic, camera.Size, camera.Near, camera.Far, camera.Background) = (true, screen * unit / 2, 1, 400, Floor);
        camera.Transform.LocalAngles = new(Pitch, 0, 0);
        camera.Transform.Position = -camera.Transform.Forward * 150;
        StageArt.Floor(Floor, Depth);
        RenderSettings.Mood = Light;
        var i = 0;
        foreach (var (name, make) in sheet.Take(Models, rows * columns))
        {
            var (column, row) = (i % columns, i++ / columns);
            // The feet stand above the caption, in the lower part of the cell.
            var up = screen * unit / 2 - Gallery.Above * unit - (row + 1) * high + MathF.Max(high * Foot, 70 * unit);
            var at = new Vector3((column + 0.5f) * Cell.X - Cell.X * columns / 2, 0, up / sin);
            if (Place() is { } below) below.Transform.LocalPosition = at;
            var model = make().Transform;
            model.LocalPosition += at;
            var label = Shape.New<TextLabel>(name, "caption.center", sheet.Body);
            (label.Text, label.Color, label.OutlineColor, label.OutlineWidth) = (name, Theme.Color("text"), Theme.Color("ink"), 3);
            label.Place(Align.UpperLeft, column * wide / columns - 14, -(row + 1) * high / unit + 44);
            label.RectTransform.SizeDelta = new(wide / columns - 20, 40);
        }
    }

    /// <summary>The number of columns in an upright window.</summary>
    protected virtual int Columns => 3;
}
