using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Gone here and there again beside the victim, and a helper stays where it came from.</summary>
[Shows(ActiveAbilityType.ExemplarOfTheMesharo)]
public sealed class ExemplarOfTheMesharoVisuals : StyledAbilityVisuals
{
    /// <summary>Seconds until the blow is felt.</summary>
    [FromView] public float ShakeDelay = 0.2f;

    protected override IEnumerator Show()
    {
        yield return Teleport();
        yield return PlayAnswersToWay();
        if (RootGroup.GetGroupMessage(GroupType.User_UseAbility) is { } attack)
        {
            Utils.Flow.Wait.StartManagedCoroutine(Shake());
            // What adds hits to the attack has to be there before.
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
