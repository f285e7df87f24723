using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Darkens the edges of a scene to draw the eye to its middle.</summary>
public sealed class CameraVignette : Behaviour
{
    /// <summary>The edges that are dark.</summary>
    public enum CameraVignetteType { FullScreen = 0, Bottom = 1 }

    private Image _edges = null!;

    /// <summary>How dark the edges are, from 0 to 1.</summary>
    public float Intensity
    {
        get => _edges.Color.A;
        set
        {
            _edges.Color = Palette.Ink.WithAlpha(value);
            _edges.Enabled = value > 0;
        }
    }

    public void SetVignetteType(CameraVignetteType type) => _edges.Sprite = SoftArt.Get(type == CameraVignetteType.Bottom ? "down" : "edges");

    public static CameraVignette Create(EngineObject parent)
    {
        var image = Shape.New<Image>("Vignette", "", parent).Stretch();
        (image.RaycastTarget, image.KeepAspect) = (false, false);
        var it = image.SceneObject.Add<CameraVignette>();
        (it._edges, it.Intensity) = (image, 0);
        it.SetVignetteType(CameraVignetteType.FullScreen);
        return it;
    }
}
