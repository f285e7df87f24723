using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster appears beside his target, and a helper stays at his former place.</summary>
[Shows(ActiveAbilityType.ExemplarOfTheMesharo)]
public sealed class ExemplarOfTheMesharoVisuals : StyledAbilityVisuals
{
    /// <summary>The seconds until the camera shakes.</summary>
    public float ShakeDelay = 0.2f;

    protected override IEnumerator Show()
    {
        yield return Teleport();
        yield return PlayAnswersToWay();
        if (RootGroup.GetGroupMessage(GroupType.User_UseAbility) is { } attack)
        {
            Utils.Flow.Wait.StartManagedCoroutine(Shake());
            // Effects that add hits have to start before the attack.
            yield return Utils.Flow.Execute.ExecuteAndWaitForEffectRefreshMessagesBefore(RootGroup, attack);
            yield return Utils.Flow.Execute.ExecuteNormalAttackWithCustomAnimation(attack, ABaseUnitView.AbilityAnimationType.ActiveAbility);
        }
        yield return Summon();
    }

    private IEnumerator Shake()
    {
        yield return Utils.Flow.Wait.WaitForSeconds(ShakeDelay);
        Utils.Effects.Camera.PlayDefaultCameraShake();
    }
}
