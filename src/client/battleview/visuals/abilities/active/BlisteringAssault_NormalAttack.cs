/*
 * Adds a burning aftermath to the special normal attack, started beside the mark so that the
 * attack need not wait for it.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>With each hit fire jumps from the target to its neighbours.</summary>
[Shows(ActiveAbilityType.BlisteringAssault_NormalAttack)]
public sealed class BlisteringAssault_NormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override void ShowMark()
    {
        base.ShowMark();
        Utils.Flow.Wait.StartManagedCoroutine(Burn());
    }

    private IEnumerator Burn()
    {
        // Hits on A, A and B give two flames, each waiting until its entry is no longer left.
        foreach (var target in HitTargets.DistinctBy(target => target.EntityId).ToArray())
        {
            if (PlaceOf(target) is not { } place) continue;
            yield return Utils.Flow.Wait.WaitWhile(() => IsLeft(target));
            ShowAt(place, "crash", 0.7f);
        }
    }
}
