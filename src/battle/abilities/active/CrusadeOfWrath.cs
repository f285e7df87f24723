/*
 * Gives friends in range more attack and melee pierce, then lets the owner make a normal attack on
 * a random adjacent enemy. The caster is left out of the buff, so its own attack gains nothing
 * from it.
 */
using System.Diagnostics.CodeAnalysis;

namespace KalnBattle;

/// <summary>Lets friends around hit harder for two rounds. The caster attacks an enemy next to it.</summary>
public sealed class CrusadeOfWrathAbility() : AActiveAbility(
    new(true, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsFriendly), AbilityAttackType.Others)
{
    [SuppressMessage("Style", "IDE0060", Justification = "Whoever uses the ability stands on the tile already.")]
    public TargetsSelector GetBuffTargets(TargetsSelector caster, TargetsSelector casterTile) =>
        DSL.Friends(caster, DSL.SurroundingUnits(DSL.CasterTile, Constant(Const.range), unique: true, includeCenter: false)) - caster;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var targets = GetBuffTargets(DSL.Caster, DSL.CasterTile);
        // Both modifiers share this duration, so they run out together.
        var turns = DSL.TurnsFromRounds(2);
        // The attack is wrapped in a condition, so with no enemy adjacent the ability still gives
        // the buffs and just skips the strike.
        Execute(
            DSL.AddStaticStatModifierEffect(
                targets, EffectType.CrusadeOfWrath_ExtraDamage, StatType.Attack, Variable(Var.extraDmg, abilityState), turns)
            & (DSL.AddStaticStatModifierEffect(
                    targets, EffectType.CrusadeOfWrath_ExtraPierce, StatType.ExtraPierceMelee, Variable(Var.extraPierceRatio, abilityState), turns)
                + DSL.If(AdjacentAttackTargets(), DSL.UseNormalAttack(DSL.Owner, DSL.PickRandomly(AdjacentAttackTargets(), 1), AbilityType))),
            entities);
    }
}
