using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Attacks of certain units that do more than the normal one. They use the unit's own weapon and hit the targets in turn.</summary>
[Shows(ActiveAbilityType.NormalAttack, ActiveAbilityType.RandomAttack, ActiveAbilityType.TemplarInitiateNormalAttack, ActiveAbilityType.OptimizedGait_NormalAttack)]
public class SpecialNormalAttackVisuals : Brem_NormalAttackVisuals
{
    protected override bool StrikesInnerGroups => true;

    protected override bool HasOwnDamage => true;

    protected override WeaponVisualConfig? PickWeapon() =>
        base.PickWeapon() ?? GetFallbackWeaponVisualConfig(isMelee: Utils.Board.Geometry.GetDistance(Caster, GetInitialTarget()) <= 1);

    protected override IEnumerator OptionalActionsAfterRotation()
    {
        if (HitTargets.Count > 0) ShowMark();
        yield break;
    }

    /// <summary>Shows a sign of the ability while the unit raises its weapon.</summary>
    protected virtual void ShowMark()
    {
        if (Thing == "") return;
        ShowSign(SlightSign);
        Utils.Flow.Wait.StartManagedCoroutine(WithBlow());

        IEnumerator WithBlow()
        {
            var first = HitTargets[0];
            yield return Utils.Flow.Wait.WaitWhile(() => IsLeft(first));
            ShowBlow(PlaceOf(first));
        }
    }

    /// <summary>Shows the ability's object with the first hit. It is small, because it appears in every turn.</summary>
    protected virtual void ShowBlow(IBoardElementView? struck) => ShowStruck(struck, 0.7f);
}
