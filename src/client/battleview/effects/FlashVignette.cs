/*
 * Flashes a tinted rim and a spot of light over the window, then destroys itself. Make builds both
 * images fully transparent, Tint gives them their colours, and OnFrame changes only their opacity,
 * so the tint lasts for the whole flash.
 */
using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Darkens the margin of the window, with light around a unit, for a moment. The land around the board keeps its colours.</summary>
public sealed class RurevaVoDazazer_FlashVignette : Behaviour
{
    private const float Rises = 0.07f, Fades = 0.5f, WidthOfLight = 700, Strength = 0.7f, OfLight = 0.25f;

    public Follow3dIn2d Follow3DIn2D = null!;
    [Setting] internal Image Edges = null!, Light = null!;
    private float _age;

    internal static SceneObject Make()
    {
        var flash = new SceneObject("FlashVignette", typeof(RectTransform)).Add<RurevaVoDazazer_FlashVignette>();
        flash.Stretch();
        flash.Light = Pieces.At(Part("Light", "spot"), Align.MiddleCenter, 0, 0, WidthOfLight, WidthOfLight);
        // Only the light gets the follower; the edges stay stretched over the window.
        flash.Follow3DIn2D = flash.Light.SceneObject.Add<Follow3dIn2d>();
        flash.Edges = Part("Edges", "rim").Stretch();
        return flash.SceneObject;

        Image Part(string name, string picture)
        {
            var image = Shape.New<Image>(name, "", flash.SceneObject);
            (image.Sprite, image.RaycastTarget, image.Color) = (SoftArt.Get(picture), false, Color.White.WithAlpha(0));
            return image;
        }
    }

    internal void Tint(Color color) => (Edges.Color, Light.Color) = (Palette.Ink.Mix(color, 0.35f).WithAlpha(0), color.Light(0.4f).WithAlpha(0));

    protected override void OnFrame()
    {
        _age += Clock.Delta;
        // The smaller of the rising and the falling line counts. At 0.035 s the rise gives 0.5, so
        // the edges have opacity 0.35; at 0.32 s the fall gives 0.5 again.
        var shown = Strength * Math.Clamp(MathF.Min(_age / Rises, 1 - (_age - Rises) / Fades), 0, 1);
        (Edges.Color, Light.Color) = (Edges.Color.WithAlpha(shown), Light.Color.WithAlpha(shown * OfLight));
        if (_age >= Rises + Fades) Destroy(SceneObject);
    }
}
