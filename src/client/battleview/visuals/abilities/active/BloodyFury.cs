using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Hits the first target many times, and then all neighbours at the same time.</summary>
[Shows(ActiveAbilityType.BloodyFury)]
public sealed class BloodyFuryVisuals : StyledAbilityVisuals
{
    /// <summary>The seconds for all hits on the first target, whatever their number.</summary>
    public float AttackDuration = 0.6f;

    protected override IEnumerator Show()
    {
        if (HitTargets.FirstOrDefault(IsLeft) is not { } first) yield break;
        yield return Utils.Flow.Wait.WaitForSeconds(ShowStroke(PlaceOf(first)));
        Crash(PlaceOf(first), 0.85f);
        var onFirst = HitTargets.FindAll(target => IsLeft(target) && target.EntityId == first.EntityId);
        var lives = true;
        foreach (var target in onFirst)
        {
            lives &= !Kills(target);
            Strike(target, "slash", 0.85f);
            // The pauses are left out when the target has died.
            if (lives) yield return Utils.Flow.Wait.WaitForSeconds(AttackDuration / onFirst.Count);
        }
        foreach (var target in HitTargets.ToArray()) Strike(target, "slash");
    }
}
