/*
 * Plays the closing gesture at the first target, waits for the seconds that ShowThing returns, and
 * then swallows the targets one after another.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit swallows its target.</summary>
[Shows(TriggeredAbilityType.NomNom)]
public sealed class NomNomVisuals() : AnsweringVisuals(attacks: true)
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(PlaceOf(HitTargets[0]), Gesture.Close));
        foreach (var target in HitTargets.ToArray()) yield return Swallow(target);
    }
}
