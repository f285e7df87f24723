/*
 * Plays a bombardment by passing a fixed stagger of 0.2 seconds to the inherited Bombard, with
 * Shakes turned on.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Shells fall one after the other.</summary>
[Shows(TriggeredAbilityType.EnvArtillerySupport)]
public sealed class EnvArtillerySupportVisuals : StyledPassiveVisuals
{
    private const float StaggerDelay = 0.2f;
    protected override bool Shakes => true;
    protected override IEnumerator Show() => Bombard(StaggerDelay);
}
