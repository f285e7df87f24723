/*
 * Raises a thing on each ground place that GetConcerned returns, without a wait between them, and
 * then lays the bursts.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Ice rises where the unit has hit.</summary>
[Shows(TriggeredAbilityType.LordOfTempests)]
public sealed class LordOfTempestsVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        foreach (var (place, how, _) in GetConcerned())
            if (how == Concern.Ground) ShowThing(place, Gesture.Spring, 0.8f);
        yield return Lay("burst");
    }
}
