using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>They leave the hive for whoever is near.</summary>
[Shows(TriggeredAbilityType.BeeSwarm)]
public sealed class BeeSwarmVisuals : StyledPassiveVisuals
{
    protected override string SoundName => "bite";

    /// <summary>Whoever has only just come is still walking.</summary>
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitForAllHitTargetsAreIdle();
        yield return Swarm();
    }
}
