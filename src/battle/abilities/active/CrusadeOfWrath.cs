namespace KalnBattle;

/// <summary>Lets friends around hit harder for two rounds. The caster attacks an enemy next to it.</summary>
public sealed class CrusadeOfWrathAbility() : AActiveAbility(
    new(true, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsFriendly), AbilityAttackType.Others)
{
    public TargetsSelector GetBuffTargets(TargetsSelector caster) =>
        DSL.Friends(caster, DSL.SurroundingUnits(DSL.CasterTile, Constant(Const.range), unique: true, includeCenter: false)) - caster;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var targets = GetBuffTargets(DSL.Caster);
        var turns = DSL.TurnsFromRounds(2);
        Execute(
            DSL.AddStaticStatModifierEffect(
                targets, EffectType.CrusadeOfWrath_ExtraDamage, StatType.Attack, Variable(Var.extraDmg, abilityState), turns)
            & (DSL.AddStaticStatModifierEffect(
                    targets, EffectType.CrusadeOfWrath_ExtraPierce, StatType.ExtraPierceMelee, Variable(Var.extraPierceRatio, abilityState), turns)
                + DSL.If(AdjacentAttackTargets(), DSL.UseNormalAttack(DSL.Owner, DSL.PickRandomly(AdjacentAttackTargets(), 1), AbilityType))),
            entities);
    }
}
