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

/// <summary>Plays shakes of the battle's camera, by the player's setting. A new one replaces the one that runs.</summary>
public sealed class CameraTimelines : Behaviour
{
    public void PlayCriticalAttackCameraShake(float multiplier) { }
    public void PlayDefaultCameraShake(float multiplier) { }
    public void PlayMinorCameraShake(float multiplier) { }
}
