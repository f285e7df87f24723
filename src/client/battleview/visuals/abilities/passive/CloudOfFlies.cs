/*
 * Plays the inherited Swarm with a count of 12 and a pace of 6 instead of its defaults.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Flies swarm out after an attack.</summary>
[Shows(TriggeredAbilityType.CloudOfFlies)]
public sealed class CloudOfFliesVisuals : StyledPassiveVisuals
{
    private const int Flies = 12;
    private const float Pace = 6;

    protected override IEnumerator Show() => Swarm(Flies, Pace);
}
