#nullable disable annotations
using Engine;

namespace KalnClient;

public sealed class GameCamera : Behaviour
{
    public Camera MainCamera;

    public void EnableRendering(bool enable = true) { }
}

/// <summary>Plays shakes of the battle's camera, by the player's setting. A new one replaces the one that runs.</summary>
public sealed class CameraTimelines : Behaviour
{
    public void PlayCriticalAttackCameraShake(float multiplier) { }
    public void PlayDefaultCameraShake(float multiplier) { }
    public void PlayMinorCameraShake(float multiplier) { }
}
