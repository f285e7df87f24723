/*
 * Fires projectiles for the additional hits once the unit's animation reaches "StartSpawning" and
 * a pause has passed, then shakes the camera. SetArt has to run before Hit, since ProjectileConfig
 * has no usable value until then.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

[Shows(EffectType.ExemplarOfTheMesharo_AdditionalHits)]
public sealed class ExemplarOfTheMesharoAdditionalHitsEffectVisuals : AdditionalHitsVisuals
{
    public ProjectileAnimationEventConfig ProjectileConfig = null!;

    /// <summary>The seconds from the last shot until the camera shakes.</summary>
    public float ShakeDelay = 0.2f;

    internal override void SetArt(Element element) => ProjectileConfig = AbilityArt.Projectile(element);

    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(TargetUnit, "StartSpawning", delay1Frame: true);
        yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        // The animation events "fire2" and "fire_remaining2" time the shots, and the shake delay
        // counts only from the end of this step.
        yield return Utils.Actions.Attack.SpawnProjectilesForDamageMessagesAndAnimationEvents(ProjectileConfig, damage, "fire2", "fire_remaining2");
        yield return Utils.Flow.Wait.WaitForSeconds(ShakeDelay);
        Utils.Effects.Camera.PlayDefaultCameraShake();
    }
}
