using Engine;

namespace KalnClient;

/// <summary>Follows the pointer softly, so that a place behind a page has depth. Players who want no shakes have none of it.</summary>
public abstract class ParallaxingBehaviour : Behaviour
{
    private const float Speed = 3.5f, Least = 0.001f;

    private Vector2 _offset;

    protected Vector2 Offset => _offset;

    /// <param name="normalizedOffset">How far the pointer is from the middle of the window, from -1 to 1.</param>
    protected abstract void UpdateParallaxing(Vector2 normalizedOffset);

    protected override void OnLateFrame()
    {
        // Nobody has pointed at anything yet.
        if (Devices.Pointer == default || (Globals.Get()?.settings?.GetScreenShake() ?? 1) <= 0) return;
        var wanted = Vector2.Clamp(Devices.Pointer / Display.Size * 2 - Vector2.One, -Vector2.One, Vector2.One);
        var way = (wanted - _offset) * MathF.Min(1, Clock.RealDelta * Speed);
        // What rests costs nothing.
        if (way.Length() < Least) return;
        _offset += way;
        UpdateParallaxing(_offset);
    }
}

/// <summary>Turns towards the pointer.</summary>
public sealed class ParallaxingRotation : ParallaxingBehaviour
{
    /// <summary>In degrees.</summary>
    public float maxRotationAroundY = 11, maxRotationAroundX = 2;

    private Quaternion? _rest;

    protected override void UpdateParallaxing(Vector2 normalizedOffset)
    {
        _rest ??= Transform.LocalRotation;
        Transform.LocalRotation = Turn.About(Vector3.UnitX, normalizedOffset.Y * maxRotationAroundX) * Turn.About(Vector3.UnitY, -normalizedOffset.X * maxRotationAroundY) * _rest.Value;
    }
}

/// <summary>A camera that moves a little to the side of the pointer, and still looks at the same thing. It stands still where drawing a place anew is slow.</summary>
public sealed class ParallaxingTransform : ParallaxingBehaviour
{
    private static readonly Vector2 _depth = new(1.6f, 0.5f);

    private Vector3 _from, _at;

    /// <summary>Both in the world.</summary>
    public void Look(Vector3 from, Vector3 at)
    {
        (_from, _at) = (from, at);
        UpdateParallaxing(Offset);
    }

    protected override void UpdateParallaxing(Vector2 normalizedOffset)
    {
        Transform.Position = Camera.IsCostly ? _from : _from + new Vector3(normalizedOffset * _depth, 0);
        Transform.LookAt(_at);
    }
}

/// <summary>On a page that is swiped through, figures move less than the ground behind the words, as if they stood far behind it.</summary>
public sealed class ParallaxScroll : Behaviour
{
    /// <summary>What moves, by the name of its object.</summary>
    public const string Figure = "Figure";

    /// <summary>Of the page's width.</summary>
    private const float Depth = 0.35f;

    private RectTransform[] _parallaxElements = [];
    private float _shown;

    protected override void OnStarted() => _parallaxElements = [.. GetInChildren<RectTransform>().Where(it => it.SceneObject.Name == Figure)];

    protected override void OnLateFrame()
    {
        var scrolled = RectTransform.AnchoredPosition.X + ((RectTransform)Transform.Parent!).AnchoredPosition.X;
        if (scrolled == _shown) return;
        foreach (var element in _parallaxElements) element.AnchoredPosition += new Vector2((_shown - scrolled) * Depth, 0);
        _shown = scrolled;
    }
}
