using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Blow upon blow on one, and then one for everybody around at the same time.</summary>
[Shows(ActiveAbilityType.BloodyFury)]
public sealed class BloodyFuryVisuals : StyledAbilityVisuals
{
    /// <summary>Seconds for all blows on the first victim, however many there are.</summary>
    [FromView] public float AttackDuration = 0.6f;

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
            // Nobody goes on for long at somebody who has fallen.
            if (lives) yield return Utils.Flow.Wait.WaitForSeconds(AttackDuration / onFirst.Count);
        }
        foreach (var target in HitTargets.ToArray()) Strike(target, "slash");
    }
}
