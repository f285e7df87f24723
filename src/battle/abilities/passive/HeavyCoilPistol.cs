/*
 * Informs the weapon and deals separate damage when the current attack is melee, using the same
 * damage profile for both. There is no branch for ranged attacks, and the damage is flagged as
 * outside the attack.
 */
namespace KalnBattle;

/// <summary>An additional hit in melee. The owner's regular attack runs it.</summary>
public sealed class HeavyCoilPistolAbility : FiredPart
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.IsMeleeAttack(),
        DSL.InformWeapon(GetDamageProfile(), isMelee: true)
        & DSL.AttackDamage(
            DSL.Owner, DSL.Target, Variable(Var.dmg, abilityState), DSL.Direct(GetDamageProfile()), Constant(Const.nrOfHits), AbilityType,
            new() { IsOutsideAttack = true }));
}
