using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>The battle's camera, which is a proxy of the main camera. It lies behind all screens.</summary>
public sealed class GameCamera : Behaviour, ITemporarilyHideable
{
    public Camera MainCamera = null!;
    public CameraProxy? CameraProxy;
    private bool _isTemporarilyHidden;

    /// <summary>Hides the battle. The main camera stays on, since other proxies use it too.</summary>
    public void DisableRendering() => _isTemporarilyHidden = true;

    public void EnableRendering()
    {
        if (CameraProxy != null) CameraProxy.ToggleCamera(true);
        if (!_isTemporarilyHidden) return;
        _isTemporarilyHidden = false;
        PrintCameraSettings();
    }

    /// <summary>Logs the camera's settings, to examine battles in which the picture was empty.</summary>
    public void PrintCameraSettings()
    {
        if (CameraProxy == null) return;
        var (container, seen) = (Transform.Parent ?? Transform, CameraProxy.Transform);
        KalnViewLogger.AddBreadcrumb(
            LogTopic.Camera, "Camera {0} settings: enabled: {1}, orthographicSize: {2}, position: {3}, rotation: {4}, container position: {5}, container rotation: {6}, ",
            container.SceneObject.Name, CameraProxy.Enabled, CameraProxy.OrthographicSize, seen.Position, seen.Rotation, container.Position, container.Rotation);
    }

    protected override void OnFocused(bool focused)
    {
        if (focused) PrintCameraSettings();
    }

    public RenderStatus RenderStatus => _isTemporarilyHidden ? RenderStatus.NotRendering : RenderStatus.Rendering;
    public ScreenStatus ScreenStatus => ScreenStatus.Enabled;
    public bool ShouldDisableRenderingWhenBehindSomething => true;
    public OverlayType GetOverlayType() => OverlayType.Opaque;
    public bool ShouldBlurBackground() => false;
    public GuiId GetGuiId() => GuiId.Unknown;
    public int SortingOrder() => -10000;
}

/// <summary>
/// Shakes the battle's camera as strongly as the player's settings say, and moves it towards important places. A new shake replaces the current one. Shakes and movements go on while a hit stops the battle.
/// </summary>
public sealed class CameraTimelines : Behaviour
{
    private const float ShakesPerSecond = 13, LeansIn = 0.16f, LeansOut = 0.4f, ShareOfWay = 0.22f, LongestWay = 3.2f;

    /// <summary>How far below the middle of a wide window the board ends, as a share of half the window's height. The panel begins right there.</summary>
    private const float LowestRow = 0.6f;

    private Vector3? _rest;
    private Vector3 _lean;
    private float _strength, _seconds, _time, _leanTime, _leanSeconds, _nearer;
    private CameraProxy? _proxy;

    public void PlayCriticalAttackCameraShake(float multiplier) => Play("critical attack", 0.42f, 0.4f, multiplier);
    public void PlayDefaultCameraShake(float multiplier) => Play("default", 0.24f, 0.3f, multiplier);
    public void PlayMinorCameraShake(float multiplier) => Play("minor", 0.12f, 0.25f, multiplier);

    /// <summary>Moves the camera closer to a place. Ignored while it is still doing so, and for players who have switched shakes off.</summary>
    /// <param name="nearer">The share of the picture that is left out.</param>
    /// <param name="seconds">The time until the camera begins to go back.</param>
    public void LeanTo(Vector3 place, float nearer, float seconds)
    {
        if (_leanSeconds > 0 || (Globals.Get()?.settings?.GetScreenShake() ?? 1) <= 0 || (_proxy ??= Get<CameraProxy>()) is not { } proxy) return;
        var ahead = proxy.Transform.Forward;
        var centre = proxy.Transform.Position - ahead * (MathF.Abs(ahead.Y) < 1e-4f ? 0 : proxy.Transform.Position.Y / ahead.Y);
        var way = (place - centre) with { Y = 0 } * ShareOfWay;
        if (way.Length() > LongestWay) way *= LongestWay / way.Length();
        if (BattleShape.IsWide)
        {
            // In a wide window the board fills all free space, so the camera moves sideways only and keeps its lowest row in place.
            var up = Vector3.Normalize(proxy.Transform.Up with { Y = 0 });
            nearer /= 2;
            way -= up * (Vector3.Dot(way, up) + nearer * LowestRow * proxy.OrthographicSize / Vector3.Dot(up, proxy.Transform.Up));
        }
        _rest ??= Transform.LocalPosition;
        _lean = Transform.Parent is { } parent ? Vector3.Transform(way, Quaternion.Inverse(parent.Rotation)) : way;
        (_leanTime, _leanSeconds, _nearer) = (0, seconds, nearer);
    }

    protected override void OnFrame()
    {
        if (_rest is not { } rest) return;
        var at = rest;
        _time += Clock.Flow;
        if (_time < _seconds)
        {
            var (left, angle) = (1 - _time / _seconds, _time * ShakesPerSecond * MathF.Tau);
            at += new Vector3(MathF.Sin(angle * 0.7f), MathF.Cos(angle), 0) * (_strength * left * left);
        }
        if (_leanSeconds > 0)
        {
            _leanTime += Clock.Flow;
            var share = Math.Clamp(MathF.Min(_leanTime / LeansIn, 1 - (_leanTime - _leanSeconds) / LeansOut), 0, 1);
            share *= share * (3 - 2 * share);
            at += _lean * share;
            _proxy!.Lean = 1 - _nearer * share;
            if (_leanTime >= _leanSeconds + LeansOut) _leanSeconds = 0;
        }
        Transform.LocalPosition = at;
        if (_time >= _seconds && _leanSeconds == 0) _rest = null;
    }

    /// <param name="strength">The strength in world units.</param>
    private void Play(string name, float strength, float seconds, float multiplier)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Camera, "Play {0} camera shake", name);
        _rest ??= Transform.LocalPosition;
        (_strength, _seconds, _time) = (strength * multiplier * (Globals.Get()?.settings?.GetScreenShake() ?? 1), seconds, 0);
    }
}
