using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Lets a camera see all of something flat, whatever shape the window has.</summary>
public sealed class CameraContentFitter : Behaviour
{
    private const float UsualSize = 14.1f;

    /// <summary>The shape for which the content was made.</summary>
    [FromView] public float targetWidth = 640, targetHeight = 1136;

    /// <summary>Draws only that shape, and leaves the rest of the window empty.</summary>
    [FromView] public bool clip;

    /// <summary>Otherwise it sees as much as usual.</summary>
    [FromView] public bool scaleGrid = true;

    /// <summary>Its width in the world.</summary>
    [FromView] public float contentSize = 10;
    private (Vector2 Screen, float Content) _applied;

    public void SetContentSize(float contentSize, bool scaleGrid)
    {
        (this.contentSize, this.scaleGrid, _applied) = (contentSize, scaleGrid, default);
        Fit();
    }

    protected override void OnFrame() => Fit();

    private void Fit()
    {
        if (Get<Camera>() is not { } camera) return;
        if (!scaleGrid)
        {
            camera.Size = UsualSize;
            return;
        }
        if (_applied == (Display.Size, contentSize)) return;
        _applied = (Display.Size, contentSize);
        var (screen, target) = (Display.Size.X / Display.Size.Y, targetWidth / targetHeight);
        var wider = screen / target;
        camera.Size = clip ? contentSize / target : contentSize / screen * MathF.Max(1, wider);
        var seen = !clip ? Vector2.One : wider < 1 ? new(1, wider) : new(1 / wider, 1);
        camera.Viewport = new((1 - seen.X) / 2, (1 - seen.Y) / 2, seen.X, seen.Y);
    }
}
