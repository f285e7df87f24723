/*
 * Plays an attack in which the caster leaves a falling body and goes on as a ghost. Show puts a
 * copy beside the caster, then runs Blow, Summon and Suffer one after the other. Fall takes over
 * the copy and disposes of it, while Show gives the caster its ghost material.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit attacks at its death. Its body falls where it stood, and a ghost continues.</summary>
[Shows(ActiveAbilityType.ForHonor)]
public sealed class ForHonorVisuals : StyledAbilityVisuals
{
    private const float Beside = 1.1f, DeathTime = 1.2f, FadeTime = 0.3f;

    protected override IEnumerator Show()
    {
        var body = Caster.IsNullOrDisposed() ? null : Utils.Actions.Spawn.SpawnTemporaryIdenticalUnit(Caster, GetInitialTarget());
        if (body != null)
        {
            body.Transform.Position += Vector3.Transform(new(Beside, 0, 0), BattleShape.ToPlayer);
            body.StartAttack(startTimeline: false, isImpostor: true);
        }
        yield return Blow(Gesture.Fall);
        yield return Summon(Arrival.Growing);
        yield return Suffer();
        // Not waited for, so the ghost appears while the body still falls and fades, which takes
        // 1.2 + 0.3 = 1.5 seconds.
        if (body != null) Utils.Flow.Wait.StartManagedCoroutine(Fall(body));
        if (Caster.IsNullOrDisposed() || Caster.IsDead()) yield break;
        ShowAt(Caster, "warp");
        Caster.PooledView.ReplaceMaterialOnMesh(Materials.Ghost, keepsSide: true);
    }

    private IEnumerator Fall(PlaceholderUnitView body)
    {
        Utils.Actions.Animate.SetAnimatorTrigger(body, "Death");
        yield return Utils.Flow.Wait.WaitForSeconds(DeathTime);
        body.PooledView.GetFadeEffect()?.FadeOut(FadeTime);
        yield return Utils.Flow.Wait.WaitForSeconds(FadeTime);
        body.Dispose();
    }
}
