using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The guard takes the place of whom it has sworn to.</summary>
[Shows(TriggeredAbilityType.SwornProtector_Protect)]
public sealed class SwornProtector_ProtectVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Swap();
}

[Shows(TriggeredAbilityType.SwornProtector)]
public sealed class SwornProtectorVisuals : SummoningOnFootVisuals;
