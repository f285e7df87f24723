using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Bees fly from the hive to the units nearby.</summary>
[Shows(TriggeredAbilityType.BeeSwarm)]
public sealed class BeeSwarmVisuals : StyledPassiveVisuals
{
    protected override string SoundName => "bite";

    /// <summary>A unit that has only just arrived may still be walking.</summary>
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitForAllHitTargetsAreIdle();
        yield return Swarm();
    }
}
