/*
 * Plays one stroke, then three quick rounds of claws over all targets, and a last round for the
 * hits that remain.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Hits all targets three times, and then once more with all remaining hits.</summary>
[Shows(ActiveAbilityType.UnparalleledFerocity)]
public sealed class UnparalleledFerocityVisuals : StyledAbilityVisuals
{
    private const int Strikes = 3;
    private const float Pause = 0.16f;

    protected override IEnumerator Show()
    {
        // ToList fixes the targets now, so that all rounds and the final entry in TargetsHit use
        // the same ones.
        var (targets, claws) = (HitTargets.Where(IsLeft).ToList(), AbilityArt.Effect("slash", Element, 1.1f));
        var blows = Utils.Stream.Messages.GetMessagesByEntity(targets);
        if (targets.Count > 0) yield return Utils.Flow.Wait.WaitForSeconds(ShowStroke(PlaceOf(targets[0])));
        // Each round shows one effect per entity, however many hits it has. Three pauses of 0.16
        // make 0.48 seconds before the last round.
        for (var i = 0; i < Strikes; i++)
        {
            Utils.Effects.Camera.PlayMinorCameraShake();
            Utils.Effects.Instantiate.InstantiateSingleEffectPerEntity(claws, blows);
            ShowRemainingStatChanges(targets);
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
        Utils.Effects.Instantiate.InstantiateEffectsPerEntity(claws, blows);
        TargetsHit.AddRange(targets);
    }
}
