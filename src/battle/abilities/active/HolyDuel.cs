namespace KalnBattle;

/// <summary>Attacks an enemy and forces it to attack only the caster from then on.</summary>
public sealed class HolyDuelAbility() : AActiveAbility(
    new(TargetingOptions.BremMeleeAttackOptions, TargetingRule.TargetIsNotAnObject), AbilityAttackType.DirectTargetAttack)
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddBondToCaster(EffectType.HolyDuel_Taunt, DSL.Target)
        & DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true }),
        entities);
}
