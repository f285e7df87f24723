using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Those it has summoned give their life for its own.</summary>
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
