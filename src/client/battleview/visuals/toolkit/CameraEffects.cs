/*
 * Passes camera shakes and leaning on to the shared effects, and adds a choice of shake by value
 * and a coroutine that repeats one.
 */
using System.Collections;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Shakes of the camera.</summary>
    public sealed class CameraEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void PlayMinorCameraShake(float multiplier = 1) => Shared.Effects.PlayMinorCameraShake(multiplier);
        public void PlayDefaultCameraShake(float multiplier = 1) => Shared.Effects.PlayDefaultCameraShake(multiplier);
        public void PlayCriticalAttackCameraShake(float multiplier = 1) => Shared.Effects.PlayCriticalAttackCameraShake(multiplier);

        /// <summary>
        /// A value other than these three does nothing, and no error is reported.
        /// </summary>
        public void PlayCameraShake(CameraShake cameraShake, float multiplier = 1)
        {
            if (cameraShake == CameraShake.Minor) PlayMinorCameraShake(multiplier);
            else if (cameraShake == CameraShake.Default) PlayDefaultCameraShake(multiplier);
            else if (cameraShake == CameraShake.Critical) PlayCriticalAttackCameraShake(multiplier);
        }

        public void LeanTo(Vector3 place, float nearer = 0.1f, float seconds = 0.7f) => Shared.Effects.LeanTo(place, nearer, seconds);

        /// <param name="instanceDuration">The seconds between two shakes.</param>
        public IEnumerator PlayRepeatedCameraShakes(CameraShake cameraShake, float instanceDuration, int repetitions, float multiplier = 1)
        {
            // The wait also follows the last shake: three repetitions with 0.2 seconds wait 0.6
            // seconds in all. With zero repetitions the coroutine ends at once, without a shake.
            for (var i = 0; i < repetitions; i++)
            {
                PlayCameraShake(cameraShake, multiplier);
                yield return Utils.Flow.Wait.WaitForSeconds(instanceDuration);
            }
        }
    }
}
