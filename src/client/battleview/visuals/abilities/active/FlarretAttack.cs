/*
 * Shows the hits of an attack in turn as the base class's weapon attack and as a steel crash, by a
 * flag that each AttackTarget call flips.
 */
using System.Collections;
using Art;

namespace KalnClient;

/// <summary>Attacks with the weapon and with a kick in turn, until all hits were played.</summary>
public sealed class FlarretAttackVisuals : Brem_NormalAttackVisuals
{
    private bool _isFirstAttack = true;

    protected override IEnumerator ExecuteInternal()
    {
        // Without this, a run that follows an odd number of calls would begin with the crash.
        _isFirstAttack = true;
        return base.ExecuteInternal();
    }

    protected override void AttackTarget(int index, float delay, bool executeAllRemainingHits)
    {
        if (_isFirstAttack) base.AttackTarget(index, delay, false);
        else if (_weaponWeaponVisualConfig?.AttackProjectile == null) HitNextTarget(AbilityArt.Effect("crash", Element.Steel), delay);
        else HitSpecificTarget(TryGetTargetByNumber(index), AbilityArt.Effect("crash", Element.Steel), delay);
        _isFirstAttack = !_isFirstAttack;
    }
}
