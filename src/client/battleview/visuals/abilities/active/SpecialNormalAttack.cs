using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Attacks of single units that do more than the usual one: with the unit's own weapon, and all whom they reach are struck in turn.</summary>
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

    /// <summary>Whose attack it is, as he raises his weapon.</summary>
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

    /// <summary>What strikes with the first blow. Small, since it is seen turn after turn.</summary>
    protected virtual void ShowBlow(IBoardElementView? struck) => ShowStruck(struck, 0.7f);
}
