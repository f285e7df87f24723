using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Darkens the rim of a scene, so that the eye stays in its middle.</summary>
public sealed class CameraVignette : Behaviour
{
    private Image _edges = null!;

    /// <summary>From 0 to 1.</summary>
    public float Intensity
    {
        get => _edges.Color.A;
        set
        {
            _edges.Color = Palette.Ink.WithAlpha(value);
            _edges.Enabled = value > 0;
        }
    }

    public static CameraVignette Create(EngineObject parent)
    {
        var image = Shape.New<Image>("Vignette", "", parent).Stretch();
        (image.Sprite, image.RaycastTarget, image.KeepAspect) = (SoftArt.Get("edges"), false, false);
        var it = image.SceneObject.Add<CameraVignette>();
        (it._edges, it.Intensity) = (image, 0);
        return it;
    }
}
