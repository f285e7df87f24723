#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Shakes of the camera.</summary>
    public sealed class CameraEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void PlayMinorCameraShake(float multiplier = 1) { }
        public void PlayDefaultCameraShake(float multiplier = 1) { }
        public void PlayCriticalAttackCameraShake(float multiplier = 1) { }
        public void PlayCameraShake(CameraShake cameraShake, float multiplier = 1) { }
        public IEnumerator PlayRepeatedCameraShakes(
            CameraShake cameraShake, float instanceDuration, int repetitions, float multiplier = 1) { yield break; }
    }
}
