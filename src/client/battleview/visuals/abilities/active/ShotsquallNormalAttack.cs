using KalnBattle;

namespace KalnClient;

[Shows(ActiveAbilityType.Shotsquall_NormalAttack)]
public sealed class ShotsquallNormalAttackVisuals : SpecialNormalAttackVisuals
{
    private const int Stray = 12;
    private const float Pause = 0.05f;

    /// <summary>None falls from the sky.</summary>
    protected override void ShowMark() { }

    /// <summary>Far more shots than those that hit, and all around the victims.</summary>
    protected override void AttackTarget(int index, float delay, bool executeAllRemainingHits)
    {
        base.AttackTarget(index, delay, executeAllRemainingHits);
        if (index > 0) return;
        foreach (var victim in HitTargets.Select(PlaceOf).Distinct()) Utils.Flow.Wait.StartManagedCoroutine(Spray(victim, Stray, Pause));
    }
}
