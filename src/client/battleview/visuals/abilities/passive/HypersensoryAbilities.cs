/*
 * Plays a dodge in a fixed order: the run, the inherited summoning, a turn towards the first hit
 * target with LetGo, and last the salvo, which also comes when the turn is skipped.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit dashes aside, leaves a decoy, and fires at its attacker.</summary>
[Shows(TriggeredAbilityType.HypersensoryAbilities)]
public sealed class HypersensoryAbilitiesVisuals() : SummoningVisuals(Arrival.Growing)
{
    protected override IEnumerator Show()
    {
        yield return Run();
        yield return base.Show();
        if (HitTargets.Count > 0 && !HasFallen)
        {
            yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(PlaceOf(HitTargets[0]));
            yield return LetGo();
        }
        yield return Salvo();
    }

    protected override void Animate() => Utils.Actions.Animate.PlayCasterNormalAttackAnimationNow();
}
