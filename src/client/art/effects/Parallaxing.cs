using System.Runtime.CompilerServices;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public interface IParallaxing
{
    /// <param name="normalizedOffset">The pointer's distance from the middle, from -1 to 1 in both directions.</param>
    void UpdateParallaxing(Vector2 normalizedOffset);
}

/// <summary>Gives depth to the scenes behind pages: it tells them the place of the pointer, which they follow slowly. Players who have switched off shaking do not get this effect.</summary>
public sealed class GyroscopeParallaxManager : IPublisher<IParallaxing>
{
    private const float Speed = 3.5f, Least = 0.001f;

    private static readonly ConditionalWeakTable<World, GyroscopeParallaxManager> _instances = [];

    private readonly Publisher<IParallaxing> _publisher = new();
    private Vector2 _offset;
    private bool _hasNewcomers;

    public static void Subscribe(IParallaxing it) => Instance.Subscribe(it);
    public static void Unsubscribe(IParallaxing it) => Instance.Unsubscribe(it);

    private static IPublisher<IParallaxing> Instance => _instances.GetValue(World.Current, static _ => new());

    void IPublisher<IParallaxing>.Subscribe(IParallaxing it)
    {
        if (_publisher.CurrentSubscriberCount() == 0) World.Current.BeforeRender += Tell;
        _publisher.Subscribe(it);
        _hasNewcomers = true;
    }

    void IPublisher<IParallaxing>.Unsubscribe(IParallaxing it)
    {
        _publisher.Unsubscribe(it);
        if (_publisher.CurrentSubscriberCount() == 0) World.Current.BeforeRender -= Tell;
    }

    private void Tell()
    {
        // The pointer has not been moved yet, or the player does not want the effect.
        if (Devices.Pointer == default || Globals.Get()?.settings is { } settings && (settings.GetScreenShake() <= 0 || !settings.IsFeatureToggleEnabled(FeatureToggle.Parallaxing))) return;
        var wanted = Vector2.Clamp(Devices.Pointer / Display.Size * 2 - Vector2.One, -Vector2.One, Vector2.One);
        var way = (wanted - _offset) * MathF.Min(1, Clock.RealDelta * Speed);
        // Nothing is updated while the pointer rests.
        if (way.Length() < Least && !_hasNewcomers) return;
        _offset += way;
        _hasNewcomers = false;
        foreach (var it in _publisher.IterateOverSubscribers()) it.UpdateParallaxing(_offset);
    }
}

/// <summary>The base of objects that move with the pointer.</summary>
public abstract class ParallaxingBehaviour : Behaviour, IParallaxing
{
    /// <summary>Whether developers can keep the object still while the others go on moving.</summary>
    public bool IsSacrilegious;

    public void UpdateParallaxing(Vector2 normalizedOffset)
    {
        if (!IsSacrilegious || Globals.Get()?.settings.IsFeatureToggleEnabled(FeatureToggle.SacrilegiousParallaxing) == true) UpdateParallaxingInternal(normalizedOffset);
    }

    protected abstract void UpdateParallaxingInternal(Vector2 normalizedOffset);

    protected override void OnEnabled() => GyroscopeParallaxManager.Subscribe(this);
    protected override void OnDisabled() => GyroscopeParallaxManager.Unsubscribe(this);
}

/// <summary>Turns its object towards the pointer.</summary>
public sealed class ParallaxingRotation : ParallaxingBehaviour
{
    /// <summary>In degrees.</summary>
    public float maxRotationAroundY = 11, maxRotationAroundX = 2;

    private Quaternion? _rest;

    protected override void UpdateParallaxingInternal(Vector2 normalizedOffset)
    {
        _rest ??= Transform.LocalRotation;
        Transform.LocalRotation = Turn.About(Vector3.UnitX, normalizedOffset.Y * maxRotationAroundX) * Turn.About(Vector3.UnitY, -normalizedOffset.X * maxRotationAroundY) * _rest.Value;
    }
}

/// <summary>Moves a camera a little to the side of the pointer, while it still looks at the same point. It stands still where drawing the scene again is slow.</summary>
public sealed class ParallaxingCamera : ParallaxingBehaviour
{
    private static readonly Vector2 _depth = new(1.6f, 0.5f);

    private Vector3 _from, _at;
    private Vector2 _offset;

    /// <summary>Sets the place of the camera and the point that it looks at, both in the world.</summary>
    public void Look(Vector3 from, Vector3 at)
    {
        (_from, _at) = (from, at);
        UpdateParallaxingInternal(_offset);
    }

    protected override void UpdateParallaxingInternal(Vector2 normalizedOffset)
    {
        _offset = normalizedOffset;
        Transform.Position = Camera.IsCostly ? _from : _from + new Vector3(normalizedOffset * _depth, 0);
        Transform.LookAt(_at);
    }
}

/// <summary>Moves a part of a page more slowly or faster than the page is swiped, so that it seems to lie behind or in front of the others.</summary>
public sealed class ParallaxingTransform : Behaviour, IParallaxing
{
    /// <summary>The part's movement, as a share of the page's.</summary>
    private const float Depth = -0.35f;

    private ParallaxScroll? _parallaxScroll;

    protected override void OnStarted()
    {
        _parallaxScroll = GetInParents<ParallaxScroll>();
        _parallaxScroll?.AddToList(this);
    }

    protected override void OnDestroyed() => _parallaxScroll?.RemoveFromList(this);

    public void UpdateParallaxing(Vector2 normalizedOffset) => RectTransform.AnchoredPosition = normalizedOffset * ParallaxScroll.MaxPosition * Depth;
}

/// <summary>Tells its parts with depth how far a page was swiped, or a list in it was scrolled. The parts register here, also when they are added later.</summary>
public sealed class ParallaxScroll : Behaviour
{
    /// <summary>The greatest distance that a page can move.</summary>
    public const float MaxPosition = 8000;

    private ParallaxingTransform[] _parallaxElements = [];
    private Vector2 _offset;
    private ScrollRect? _scrollRect;

    public void AddToList(ParallaxingTransform newTransform)
    {
        _parallaxElements = [.. _parallaxElements, newTransform];
        newTransform.UpdateParallaxing(_offset);
    }

    public void RemoveFromList(ParallaxingTransform oldTransform) => _parallaxElements = [.. _parallaxElements.Where(it => it != oldTransform)];

    protected override void OnStarted() => _scrollRect = GetInChildren<ScrollRect>().FirstOrDefault();

    protected override void OnLateFrame()
    {
        var scrolled = new Vector2(RectTransform.AnchoredPosition.X + ((RectTransform)Transform.Parent!).AnchoredPosition.X, _scrollRect == null ? 0 : _scrollRect.Content.AnchoredPosition.Y) / MaxPosition;
        if (scrolled == _offset) return;
        _offset = scrolled;
        foreach (var element in _parallaxElements) element.UpdateParallaxing(scrolled);
    }
}
