using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The summoned units give their lives to heal the caster.</summary>
[Shows(TriggeredAbilityType.MendSteed)]
public sealed class MendSteedVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        IBoardElementView[] givers = [.. HitTargets.Select(PlaceOf)];
        foreach (var target in HitTargets.ToArray()) Strike(target, "motes", 0.8f);
        yield return Draw(givers);
    }
}
