using Engine;

namespace KalnClient;

/// <summary>Lets a camera show all of some flat content, whatever shape the window has.</summary>
public sealed class CameraContentFitter : Behaviour
{
    private const float UsualSize = 14.1f;

    /// <summary>The width and the height for which the content was made.</summary>
    public float targetWidth = 640, targetHeight = 1136;

    /// <summary>Whether only a picture of that shape is drawn, and the rest of the window stays empty.</summary>
    public bool clip;

    /// <summary>Whether the camera fits the content. Otherwise it has its usual size.</summary>
    public bool scaleGrid = true;

    /// <summary>The width of the content in the world.</summary>
    public float contentSize = 10;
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
