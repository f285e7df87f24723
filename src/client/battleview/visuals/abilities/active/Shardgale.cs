/*
 * Leaves the whole sequence to Salvo, with hurled shots from both sides and a pause of 0.03.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Fires a storm of shards.</summary>
[Shows(ActiveAbilityType.Shardgale)]
public sealed class ShardgaleVisuals : StyledAbilityVisuals
{
    private const float Pause = 0.03f;
    protected override bool IsHurled => true;
    protected override IEnumerator Show() => Salvo(Pause, fromBothSides: true);
}
