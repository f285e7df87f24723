using KalnBattle;

namespace KalnClient;

[Shows(ActiveAbilityType.Shotsquall_NormalAttack)]
public sealed class ShotsquallNormalAttackVisuals : SpecialNormalAttackVisuals
{
    private const int Stray = 12;
    private const float Pause = 0.05f;

    /// <summary>No symbol falls from the sky for this attack.</summary>
    protected override void ShowMark() { }

    /// <summary>Shows many more shots than there are hits, all around the targets.</summary>
    protected override void AttackTarget(int index, float delay, bool executeAllRemainingHits)
    {
        base.AttackTarget(index, delay, executeAllRemainingHits);
        if (index > 0) return;
        foreach (var victim in HitTargets.Select(PlaceOf).Distinct()) Utils.Flow.Wait.StartManagedCoroutine(Spray(victim, Stray, Pause));
    }
}
