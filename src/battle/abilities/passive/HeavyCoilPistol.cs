namespace KalnBattle;

/// <summary>Another blow in melee. The regular attack of its owner fires it.</summary>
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
