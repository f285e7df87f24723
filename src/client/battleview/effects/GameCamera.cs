#nullable disable annotations
using Engine;

namespace KalnClient;

/// <summary>The battle's camera: a proxy of the one main camera. It lies behind every screen.</summary>
public sealed class GameCamera : Behaviour, ITemporarilyHideable
{
    public Camera MainCamera;
    public CameraProxy CameraProxy;

    /// <summary>The main camera goes on, since others look through it too.</summary>
    public void DisableRendering() { }

    public void EnableRendering()
    {
        if (CameraProxy != null) CameraProxy.ToggleCamera(true);
    }

    public int SortingOrder() => -10000;
}

/// <summary>Shakes the battle's camera, as strongly as the player's settings say. A new shake replaces the one that runs.</summary>
public sealed class CameraTimelines : Behaviour
{
    private const float ShakesPerSecond = 13;

    private Vector3? _rest;
    private float _strength, _seconds, _time;

    public void PlayCriticalAttackCameraShake(float multiplier) => Play(0.42f, 0.4f, multiplier);
    public void PlayDefaultCameraShake(float multiplier) => Play(0.24f, 0.3f, multiplier);
    public void PlayMinorCameraShake(float multiplier) => Play(0.12f, 0.25f, multiplier);

    protected override void OnFrame()
    {
        if (_rest is not { } rest) return;
        _time += Clock.Delta;
        if (_time >= _seconds)
        {
            Transform.LocalPosition = rest;
            _rest = null;
            return;
        }
        var (left, angle) = (1 - _time / _seconds, _time * ShakesPerSecond * MathF.Tau);
        Transform.LocalPosition = rest + new Vector3(MathF.Sin(angle * 0.7f), MathF.Cos(angle), 0) * (_strength * left * left);
    }

    /// <param name="strength">In world units.</param>
    private void Play(float strength, float seconds, float multiplier)
    {
        _rest ??= Transform.LocalPosition;
        (_strength, _seconds, _time) = (strength * multiplier * (Globals.Get()?.settings?.GetScreenShake() ?? 1), seconds, 0);
    }
}
